/*
 * Emits, moves and draws small particles as a JSON record describes them. The library runs
 * ParticleEffect::Prepare on loading, which checks the lists that Emit and Draw index without
 * looking and turns names into colours and pictures. Play only sets the counters; Animate moves
 * the particles, emits as many as the time passed calls for and removes those that have outlived
 * their life. Draw relies on that removal, since it divides age by life.
 */
#include "engine/animation/Particles.h"

#include "engine/animation/Library.h"
#include "engine/draw/Colors.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Time.h"

MEMBERS(ParticleEffect, pictures, shape, count, seconds, loop, area, angle, speed, gravity, drag, turn, spin, life,
        size, sizes, palette, colors)

REGISTER(Particles, effect, playOnStart, Play, Stop, Clear, Restart)

void from_json(const Json& json, Between& value) {
    // A single number becomes a range with equal ends, so Pick has nothing to vary.
    if (json.is_number())
        value = {json.get<float>(), json.get<float>()};
    else if (json.is_array() && json.size() == 2)
        value = {json[0].get<float>(), json[1].get<float>()};
    else
        throw RecordError("a number or [from, to] belongs here");
}

void to_json(Json& json, const Between& value) { json = {value.from, value.to}; }

const ParticleEffect& ParticleEffect::Find(std::string_view name) {
    return Library<ParticleEffect>::Find("particles", name);
}

void ParticleEffect::Prepare() {
    auto read = [](const std::vector<std::string>& texts, const char* member) {
        std::vector<Color> colors;
        for (const auto& text : texts) {
            auto color = ParseColor(text);
            if (!color) throw RecordError(text + " is no colour like #FFE0A0").Under(member);
            colors.push_back(*color);
        }
        if (colors.empty()) throw RecordError("it needs at least one colour").Under(member);
        return colors;
    };
    paletteColors = read(palette, ".palette");
    lifeColors = read(colors, ".colors");
    // Along takes the size of the list minus 1, which would wrap round for an empty one.
    if (sizes.empty()) throw RecordError("it needs at least one size").Under(".sizes");
    if (area.size() != 2) throw RecordError("two numbers belong here").Under(".area");
    // Without a duration, each frame would count as a whole round and let out `count` more.
    if (loop && seconds <= 0) throw RecordError("what comes out again and again needs time for it").Under(".seconds");
    for (const auto& name : pictures) images.push_back(Pictures::Find(name));
}

// What a list of values, spread evenly over a life, comes to at a share of it.
template <class T>
static T Along(const std::vector<T>& values, float share) {
    // With three values, share 0.75 is place 1.5, halfway between the second and the third. At
    // share 1 both indices stop at the last value.
    float place = share * float(values.size() - 1);
    size_t i = std::min(size_t(place), values.size() - 1), next = std::min(i + 1, values.size() - 1);
    return Mix(values[i], values[next], place - float(i));
}

void Particles::Enabled() {
    if (playOnStart && !effect.empty()) Play();
}

void Particles::Play() {
    static uint64_t plays = 0;
    data = &ParticleEffect::Find(effect);
    // Each play gives Random a number of its own, so two effects started in the same frame don't
    // share one.
    random = Random(++plays);
    playing = true;
    frame = Time::frame;
    time = 0;
    emitted = 0;
    firstAngle = random.Share();
    // A burst without duration comes out right here. Its time step is 0, as `frame` is the current
    // one, and it ends `playing`, so a later Animate doesn't emit it again.
    if (data->seconds <= 0) Animate();
}

// Only the flow of new ones ends; those already out stay in the list, which Clear empties too.
void Particles::Stop() { playing = false; }

void Particles::Clear() {
    playing = false;
    particles.clear();
}

void Particles::Animate() {
    if (!IsPlaying()) return;
    float seconds = frame == Time::frame ? 0 : Time::delta;
    // The old ones move before new ones are emitted, because Emit already moves a new one by its
    // own age.
    for (Particle& particle : particles) Move(particle, seconds);
    if (playing) {
        time += seconds;
        // With count 10 over 2 seconds, 0.5 seconds make 2.5 due, so three are out by then, aged
        // 0.5, 0.3 and 0.1.
        float due = data->seconds > 0 ? float(data->count) * time / data->seconds : float(data->count);
        if (!data->loop) due = std::min(due, float(data->count));
        // Those that should have come out within the frame are already on their way.
        while (float(emitted) < due) {
            // Counted first, since Emit derives the angle from it; the age below therefore uses
            // `emitted - 1`.
            ++emitted;
            Emit(data->seconds > 0 ? time - float(emitted - 1) * data->seconds / float(data->count) : 0);
        }
        if (!data->loop && emitted >= data->count) playing = false;
        if (data->loop && time >= data->seconds) {
            // Time and count step back together, so what is due stays in line: 2.1 seconds with 11
            // out become 0.1 seconds with 1 out.
            time -= data->seconds;
            emitted -= data->count;
        }
    }
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
    // Once nothing plays, the check at the top returns early, so each end is told once.
    if (!IsPlaying()) ended();
}

void Particles::Emit(float age) {
    // Steps of the golden ratio spread them evenly, where mere chance would leave clumps and gaps.
    float share = std::fmod(float(emitted) * 0.618034f + firstAngle, 1.f);
    // Between 0 and 360 degrees, each one leaves about 222.5 degrees on from the one before;
    // `firstAngle` turns the whole pattern for each play.
    float angle = Mix(data->angle.from, data->angle.to, share) * 3.14159265f / 180, speed = data->speed.Pick(random);
    Particle& particle = particles.emplace_back();
    particle.at = Vec2{random.Range(-0.5f, 0.5f), random.Range(-0.5f, 0.5f)} * Vec2{data->area[0], data->area[1]};
    particle.velocity = Vec2{std::cos(angle), std::sin(angle)} * speed;
    particle.life = data->life.Pick(random);
    particle.size = data->size.Pick(random);
    particle.turn = data->turn.Pick(random);
    particle.spin = data->spin.Pick(random);
    particle.color = random.Pick(data->paletteColors);
    if (!data->images.empty()) particle.picture = random.Pick(data->images);
    // Brings it to where it would be had it left at its exact moment, not at the frame's end.
    Move(particle, age);
}

void Particles::Move(Particle& particle, float seconds) const {
    particle.age += seconds;
    // The exponential slows it alike at any frame rate, and a step of 0 seconds changes nothing.
    particle.velocity = particle.velocity * std::exp(-data->drag * seconds);
    particle.velocity.y -= data->gravity * seconds;
    particle.at += particle.velocity * seconds;
    particle.turn += particle.spin * seconds;
}

void Particles::Draw(Painter& painter) {
    const Matrix place = painter.state.place;
    for (const Particle& particle : particles) {
        float share = particle.age / particle.life, size = particle.size * Along(data->sizes, share);
        Color color = particle.color * Along(data->lifeColors, share);
        // Built from the saved place each time, so that the particles' places don't pile up; the
        // saved one is put back at the end.
        painter.state.place = place * Matrix::Place(particle.at, particle.turn, {1, 1});
        Rect area = Rect::Around({}, {size, size});
        // A picture takes the place of the shape.
        if (particle.picture) {
            painter.DrawPicture(*particle.picture, area, {color});
            continue;
        }
        // A radius of half the size makes the box a circle, which is all that Dot needs.
        BoxStyle style{color, color, size / 2};
        switch (data->shape) {
            case ParticleShape::Dot:
                break;
            case ParticleShape::Soft:
            case ParticleShape::Glow: {
                // A small core with a wide shadow: Glow at size 10 is a circle 3 wide with a
                // shadow of 7.
                float core = data->shape == ParticleShape::Glow ? 0.3f : 0.05f;
                area = Rect::Around({}, Vec2{size, size} * core);
                style.radius = size * core / 2;
                style.shadow = size * (1 - core);
                style.shadowOffset = {};
                style.shadowColor = color.Faded(1 - core);
                break;
            }
            case ParticleShape::Paper: // it turns over as it falls
                // The cosine narrows and widens the sheet; adding the size keeps sheets of
                // different sizes out of step.
                area = Rect::Around({}, {size, size * 0.6f * std::abs(std::cos(particle.age * 9 + particle.size))});
                style.radius = size * 0.1f;
                break;
            case ParticleShape::Ring: // thinner as it fades
                style.ring = size * 0.12f * (1 - share);
                // At size 10 and half its life, the ring is 0.6 thick.
                break;
        }
        painter.DrawBox(area, style);
    }
    painter.state.place = place;
}
