#pragma once

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/scene/Component.h"

#include <string>
#include <string_view>
#include <vector>

struct Picture;

// Something between two numbers; in content one number, or [from, to].
struct Between {
    float from = 0, to = 0;

    float Pick(Random& random) const { return random.Range(from, to); }
};
void from_json(const Json& json, Between& value);
void to_json(Json& json, const Between& value);

// Plain shapes for those without pictures: a dot, one without edges, one that shines, a fluttering piece of paper, a
// ring.
ENUM(ParticleShape, Dot, Soft, Glow, Paper, Ring)

// What flies about, one effect to a file of content/particles. Lengths are units of the object that shows it, angles
// are degrees against the clock from the right.
struct ParticleEffect {
    RECORD(ParticleEffect)
    std::vector<std::string> pictures; // each shows one of them
    ParticleShape shape = ParticleShape::Dot;
    int count = 20;
    float seconds = 0; // in which they come out, all at once by default
    bool loop = false;
    std::vector<float> area{0, 0}; // the box in which they begin
    Between angle{0, 360}, speed{100, 200};
    float gravity = 0; // how fast they get faster downwards
    float drag = 0;    // the share of its speed that each would lose in a second
    Between turn, spin;
    Between life{1, 1}, size{20, 20};
    std::vector<float> sizes{1};                 // times the size, over its life
    std::vector<std::string> palette{"#FFFFFF"}; // each takes one of these
    std::vector<std::string> colors{"#FFFFFF"};  // and passes through these over its life

    static const ParticleEffect& Find(std::string_view name);
    void Prepare();
    std::vector<Color> paletteColors, lifeColors;
    std::vector<const Picture*> images;
};

class Particles : public Component {
    COMPONENT(Particles, Component)

public:
    std::string effect;
    bool playOnStart = true; // each time its object appears

    void Play();
    void Stop(); // what is out lives on
    void Clear();
    void Restart() {
        Clear();
        Play();
    }
    bool IsPlaying() const { return playing || !particles.empty(); }
    Event<> ended; // the last one is gone

private:
    struct Particle {
        Vec2 at, velocity;
        float age, life, size, turn, spin;
        Color color;
        const Picture* picture;
    };
    void Enabled() override;
    void Animate() override;
    void Draw(Painter& painter) override;
    void Disabled() override { Clear(); }
    void Emit(float age);
    void Move(Particle& particle, float seconds) const;

    const ParticleEffect* data = nullptr;
    std::vector<Particle> particles;
    // Not the shared one: what flies about must not change what the rules draw.
    Random random{0};
    bool playing = false;
    uint64_t frame = 0; // in which it began
    float time = 0;
    int emitted = 0;
    float firstAngle = 0; // as a share of the effect's range
};
