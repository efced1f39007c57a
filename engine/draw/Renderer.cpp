#include "engine/draw/Renderer.h"

#include "engine/base/Log.h"
#include "engine/draw/Picture.h"
#include "engine/text/Font.h"

#include <GLES3/gl3.h>

#include <cstddef>
#include <cstring>

namespace {
using Vertex = Painter::Vertex;
using Kind = Painter::Kind;

const char* const vertexCode = R"(#version 300 es
uniform vec2 size;
layout(location = 0) in vec3 at;
layout(location = 1) in vec2 uvIn;
layout(location = 2) in vec4 colorIn;
layout(location = 3) in vec4 extraIn;
layout(location = 4) in vec4 shapeIn;
layout(location = 5) in vec3 moreIn;
out vec2 uv;
COLOR out vec4 color;
flat out vec4 extra;
flat out vec4 shape;
flat out vec3 more;
void main() {
    gl_Position = vec4(at.xy / size * 2.0 - 1.0, 1.0 - at.z / 32768.0, 1.0);
    uv = uvIn; color = colorIn; extra = extraIn; shape = shapeIn; more = moreIn;
})";

// Medium precision would cost the software rasteriser conversions, and is too coarse for places in an atlas.
const char* const fragmentHead = R"(#version 300 es
precision highp float;
precision mediump sampler2DArray;
uniform sampler2DArray pictures;
uniform sampler2DArray glyphs;
in vec2 uv;
COLOR in vec4 color;
flat in vec4 extra;
flat in vec4 shape;
flat in vec3 more;
out vec4 result;

vec4 Glyph() {
    float inside = (texture(glyphs, vec3(uv, shape.x)).r - 0.5) * shape.y + 0.5;
    float letter = clamp(inside, 0.0, 1.0);
    return color * letter + extra * (clamp(inside + shape.z * shape.y, 0.0, 1.0) - letter);
}

vec4 Box() {
    vec2 corner = abs(uv) - shape.xy + shape.z;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - shape.z;
    float shown = more.y < 0.0 ? clamp(0.5 - outside * more.y, 0.0, 1.0) : 1.0; // of a hollow shape
    outside = abs(outside + more.x * 0.5) - more.x * 0.5;
    vec4 pixel = color;
    if (more.y > 0.0) {
        float stripe = (abs(fract((uv.x + uv.y) / (more.y * 2.828)) - 0.5) - 0.25) * more.y * 2.828;
        pixel = mix(pixel, vec4(extra.rgb + pixel.rgb * (1.0 - extra.a), pixel.a), clamp(stripe / shape.w + 0.5, 0.0, 1.0));
    }
    return pixel * shown * smoothstep(0.5, -0.5, outside / shape.w);
}
)";

const char* const picturesCode = "void main() { result = texture(pictures, vec3(uv, shape.x)) * color; }";
const char* const glyphsCode = "void main() { result = Glyph(); }";
const char* const solidCode = "void main() { result = color; }";
const char* const boxesCode = "void main() { result = Box(); }";
const char* const allCode = R"(
vec4 Picture() {
    vec4 pixel = texture(pictures, vec3(uv, shape.x));
    pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), shape.y);
    pixel.rgb = mix(pixel.rgb, vec3(pixel.a), shape.z);
    if (shape.w > 0.0) {
        vec2 p = uv * 900.0;
        float grain = 0.5 + 0.25 * (sin(p.x + 2.0 * sin(p.y * 0.7)) + sin(p.y * 1.3 + 2.0 * sin(p.x * 0.6)));
        pixel *= clamp((grain - shape.w * 1.2) * 5.0 + 1.0, 0.0, 1.0);
    }
    return pixel * color;
}

void main() {
    if (more.z > 1.5) result = Box();
    else if (more.z > 0.5) result = Glyph();
    else result = Picture();
})";

struct Program {
    unsigned id = glCreateProgram();
    int size = -1;

    // Only boxes have gradients; a colour that needs no blending between corners is faster.
    Program(const char* code, bool gradients) {
        Attach(GL_VERTEX_SHADER, vertexCode, gradients);
        Attach(GL_FRAGMENT_SHADER, std::string(fragmentHead) + code, gradients);
        glLinkProgram(id);
        glUseProgram(id);
        size = glGetUniformLocation(id, "size");
        glUniform1i(glGetUniformLocation(id, "pictures"), 0);
        glUniform1i(glGetUniformLocation(id, "glyphs"), 1);
    }

    void Attach(GLenum kind, std::string code, bool gradients) {
        size_t at = code.find("COLOR");
        code.replace(at, strlen("COLOR"), gradients ? "" : "flat");
        const char* text = code.c_str();
        unsigned shader = glCreateShader(kind);
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        int good = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
        if (!good) {
            char problem[1000] = "";
            glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
            LogError("A shader can't be used here: {}", problem);
        }
        glAttachShader(id, shader);
        glDeleteShader(shader);
    }
};

struct Pipeline {
    Program programs[5] = {
        {picturesCode, false}, {glyphsCode, false}, {boxesCode, true}, {allCode, true}, {solidCode, true}}; // by kind
    unsigned array = 0, buffers[2] = {};

    Pipeline() {
        glGenVertexArrays(1, &array);
        glBindVertexArray(array);
        glGenBuffers(2, buffers);
        glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
        auto attribute = [](unsigned index, int count, GLenum type, size_t offset) {
            glEnableVertexAttribArray(index);
            glVertexAttribPointer(index, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex), (const void*)offset);
        };
        attribute(0, 3, GL_FLOAT, offsetof(Vertex, at));
        attribute(1, 2, GL_FLOAT, offsetof(Vertex, uv));
        attribute(2, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, color));
        attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, extra));
        attribute(4, 4, GL_FLOAT, offsetof(Vertex, a));
        attribute(5, 3, GL_FLOAT, offsetof(Vertex, ring));
    }
};

// Neighbours of one kind become one call. What covers little joins the shader that can do everything: short shaders are
// for what takes long.
std::vector<Painter::Run> Calls(const std::vector<Painter::Run>& runs, float large) {
    std::vector<Painter::Run> stretches, calls;
    auto add = [](std::vector<Painter::Run>& to, const Painter::Run& run) {
        if (to.empty() || to.back().kind != run.kind) return to.push_back(run);
        to.back().count += run.count;
        to.back().pixels += run.pixels;
    };
    for (const auto& run : runs) add(stretches, run);
    for (auto& stretch : stretches) {
        if (stretch.pixels < large && stretch.kind != Kind::Solid) stretch.kind = Kind::Mixed;
        add(calls, stretch);
    }
    return calls;
}

int drawCalls = 0;
} // namespace

void Renderer::Draw(const Painter& painter, int width, int height, const Color& background) {
    static std::optional<Pipeline> made;
    if (made && !glIsBuffer(made->buffers[0])) {
        // The system took the graphics context while the game was in the background.
        made.reset();
        Pictures::Images().Forget();
        Fonts::Glyphs().Forget();
    }
    if (!made) made.emplace();
    const Pipeline& pipeline = *made;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, Pictures::Images().Texture());
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D_ARRAY, Fonts::Glyphs().Texture());

    glViewport(0, 0, width, height);
    glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
    glDepthMask(true);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glDisable(GL_DITHER);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    auto fill = [](GLenum target, const auto& items) {
        glBufferData(target, GLsizeiptr(items.size() * sizeof items[0]), items.data(), GL_STREAM_DRAW);
    };
    glBindVertexArray(pipeline.array);
    glBindBuffer(GL_ARRAY_BUFFER, pipeline.buffers[0]);
    fill(GL_ARRAY_BUFFER, painter.Vertices());
    fill(GL_ELEMENT_ARRAY_BUFFER, painter.Indices());

    float large = float(width * height) / 4;
    auto calls = Calls(painter.Runs(), large);
    while (calls.size() > 12) calls = Calls(painter.Runs(), large *= 2);
    for (const auto& call : calls) {
        // What is solid comes first, and spares the graphics chip all that lies hidden below it.
        const bool isSolid = call.kind == Kind::Solid;
        isSolid ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
        glDepthMask(isSolid);
        const Program& program = pipeline.programs[size_t(call.kind)];
        glUseProgram(program.id);
        glUniform2f(program.size, float(width), float(height));
        glDrawElements(GL_TRIANGLES, GLsizei(call.count), GL_UNSIGNED_INT,
                       (const void*)(call.first * sizeof(uint32_t)));
    }
    drawCalls = int(calls.size());
}

Pixels Renderer::Capture(const Painter& painter, int width, int height, const Color& background) {
    int bound = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &bound);
    unsigned frame = 0, target = 0, depth = 0;
    glGenFramebuffers(1, &frame);
    glGenRenderbuffers(1, &target);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glBindRenderbuffer(GL_RENDERBUFFER, target);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, target);
    glGenRenderbuffers(1, &depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    Draw(painter, width, height, background);

    Pixels image(width, height);
    std::vector<uint8_t> upsideDown(image.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    const size_t row = size_t(width) * 4;
    for (int y = 0; y < height; ++y) std::memcpy(image.At(0, y), &upsideDown[size_t(height - 1 - y) * row], row);
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(bound));
    glDeleteRenderbuffers(1, &target);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &frame);
    return image;
}

int Renderer::DrawCalls() { return drawCalls; }
