/*
 * Draws the triangles that a Painter collected with OpenGL ES 3. Draw rebuilds its programs and
 * buffers if the context has changed, uploads vertices and indices, joins the painter's runs into
 * few calls and issues them in order; Capture does the same into a framebuffer of its own and
 * reads the pixels back. Colours are premultiplied throughout. Everything here needs a current
 * context, and the pipeline is kept from frame to frame.
 */
#include "engine/draw/Renderer.h"

#include "engine/draw/Picture.h"
#include "engine/text/Font.h"

#include <GLES3/gl3.h>

#include <cstddef>
#include <cstring>

namespace {
using Vertex = Painter::Vertex;
using Kind = Painter::Kind;

// Places and sizes come as whole numbers: 32768 is the full width of the atlas in uv, and shapes
// are in sixteenths of a pixel. A greater height gives a smaller depth, so it lies nearer: height
// 0 ends at depth 1, the far end, and 32768 at 0.
const char* const vertexCode = R"(#version 300 es
uniform vec2 size;
layout(location = 0) in vec2 at;
layout(location = 1) in vec2 uvIn;
layout(location = 2) in float height;
layout(location = 3) in vec2 layerAndKind;
layout(location = 4) in vec4 colorIn;
layout(location = 5) in vec4 extraIn;
layout(location = 6) in vec4 shapeIn;
layout(location = 7) in vec2 moreIn;
out vec4 from; // the place in the atlas and its layer, and of letters what the field spans
COLOR out vec4 color;
flat out vec4 extra;
flat out vec4 shape;
flat out vec3 more;
void main() {
    gl_Position = vec4(at / size * 2.0 - 1.0, 1.0 - height / 32768.0, 1.0);
    from = vec4(uvIn / 32768.0, layerAndKind.x, shapeIn.x / 16.0);
    color = colorIn; extra = extraIn; shape = shapeIn / 16.0; more = vec3(moreIn / 16.0, layerAndKind.y);
})";

// Medium precision would cost the software rasteriser conversions, and is too coarse for places in an atlas.
const char* const fragmentHead = R"(#version 300 es
precision highp float;
precision mediump sampler2DArray;
uniform sampler2DArray pictures;
uniform sampler2DArray glyphs;
in vec4 from;
COLOR in vec4 color;
flat in vec4 extra;
flat in vec4 shape;
flat in vec3 more;
out vec4 result;

// How far inside a letter, in pixels; its edge is at a half.
float Inside() { return (texture(glyphs, from.xyz).r - 0.5) * from.w + 0.5; }

vec4 Box() {
    vec2 spot = (from.xy * 2.0 - 1.0) * (shape.xy + shape.w * 0.5); // from the centre
    vec2 corner = abs(spot) - shape.xy + shape.z;
    float outside = length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - shape.z;
    float shown = from.z > 0.5 ? clamp(outside + 0.5, 0.0, 1.0) : 1.0; // of a hollow shape
    if (more.x > 0.0) outside = abs(outside + more.x * 0.5) - more.x * 0.5;
    vec4 pixel = color;
    if (more.y > 0.0) {
        float stripe = (abs(fract((spot.x + spot.y) / (more.y * 2.828)) - 0.5) - 0.25) * more.y * 2.828;
        pixel = mix(pixel, vec4(extra.rgb + pixel.rgb * (1.0 - extra.a), pixel.a), clamp(stripe / shape.w + 0.5, 0.0, 1.0));
    }
    return pixel * shown * smoothstep(0.5, -0.5, outside / shape.w);
}
)";

// Ignores extra, so grey, white and dissolving pictures need the shader for everything.
const char* const picturesCode = "void main() { result = texture(pictures, from.xyz) * color; }";
// Draws the letter alone; an outline, too, needs the shader for everything.
const char* const glyphsCode = "void main() { result = color * clamp(Inside(), 0.0, 1.0); }";
const char* const solidCode = "void main() { result = color; }";
// Box measures the distance to a rounded rectangle: shape holds half its size, the corner radius
// and the width of the soft edge. On the outline the distance is 0 and half the colour shows. A
// ring of width 4 keeps distances from -4 to 0, since abs(-4 + 2) - 2 is 0 again.
const char* const boxesCode = "void main() { result = Box(); }";
const char* const allCode = R"(
vec4 Glyph() {
    float inside = Inside(), letter = clamp(inside, 0.0, 1.0);
    return color * letter + extra * (clamp(inside + shape.y, 0.0, 1.0) - letter);
}

vec4 Picture() {
    vec4 pixel = texture(pictures, from.xyz);
    pixel.rgb = mix(pixel.rgb, vec3(dot(pixel.rgb, vec3(0.3, 0.59, 0.11))), extra.x);
    pixel.rgb = mix(pixel.rgb, vec3(pixel.a), extra.y);
    if (extra.z > 0.0) {
        vec2 p = from.xy * 900.0;
        float grain = 0.5 + 0.25 * (sin(p.x + 2.0 * sin(p.y * 0.7)) + sin(p.y * 1.3 + 2.0 * sin(p.x * 0.6)));
        pixel *= clamp((grain - extra.z * 1.2) * 5.0 + 1.0, 0.0, 1.0);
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
        // glUniform1i sets values of the program in use, so this has to come first.
        glUseProgram(id);
        size = glGetUniformLocation(id, "size");
        // These are the texture units that Draw binds the atlases to. The program remembers them;
        // a sampler that its code doesn't use has location -1, which OpenGL ignores.
        glUniform1i(glGetUniformLocation(id, "pictures"), 0);
        glUniform1i(glGetUniformLocation(id, "glyphs"), 1);
    }

    void Attach(GLenum kind, std::string code, bool gradients) {
        size_t at = code.find("COLOR");
        // Vertex and fragment shader must agree on this word, so both get the same gradients. With
        // "flat" a whole triangle takes the colour of its last vertex.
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
            throw std::runtime_error(fmt::format("A shader can't be used here: {}", problem));
        }
        glAttachShader(id, shader);
        // Only marks it: the shader lives on as long as it is attached to the program.
        glDeleteShader(shader);
    }
};

// What a frame draws, in the graphics chip's memory.
struct Buffers {
    unsigned array = 0, vertices = 0, indices = 0;
    size_t roomForVertices = 0, roomForIndices = 0;

    Buffers() {
        glGenVertexArrays(1, &array);
        glBindVertexArray(array);
        glGenBuffers(1, &vertices);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glGenBuffers(1, &indices);
        // The vertex array remembers this binding, so it has to be bound before.
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        // Numbers the attributes in the order of the calls, which must be that of the locations in
        // vertexCode. With isShare, bytes from 0 to 255 arrive as 0 to 1.
        auto attribute = [index = 0u](int count, GLenum type, size_t offset, bool isShare = false) mutable {
            glEnableVertexAttribArray(index);
            glVertexAttribPointer(index++, count, type, isShare, sizeof(Vertex), (const void*)offset);
        };
        attribute(2, GL_FLOAT, offsetof(Vertex, at));
        attribute(2, GL_UNSIGNED_SHORT, offsetof(Vertex, uv));
        attribute(1, GL_UNSIGNED_SHORT, offsetof(Vertex, height));
        // Reads two bytes from layer on, the second being the kind. Attributes with several parts
        // rely on how the fields of Vertex follow each other.
        attribute(2, GL_UNSIGNED_BYTE, offsetof(Vertex, layer));
        attribute(4, GL_UNSIGNED_BYTE, offsetof(Vertex, color), true);
        attribute(4, GL_UNSIGNED_BYTE, offsetof(Vertex, extra), true);
        attribute(4, GL_UNSIGNED_SHORT, offsetof(Vertex, a));
        attribute(2, GL_UNSIGNED_SHORT, offsetof(Vertex, ring));
    }

    void Fill(const Painter& painter) {
        glBindVertexArray(array);
        // Unlike the index buffer, this binding is not part of the vertex array, so it is made
        // anew.
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        Fill(GL_ARRAY_BUFFER, painter.Vertices(), roomForVertices);
        Fill(GL_ELEMENT_ARRAY_BUFFER, painter.Indices(), roomForIndices);
    }

    // New memory is slow, so it is only taken when there is more to draw than ever.
    template <class Item>
    static void Fill(GLenum target, const std::vector<Item>& items, size_t& room) {
        if (items.size() > room) {
            // Half as much again: 1000 items make room for 1500, and a later frame with 1400 fits.
            room = items.size() * 3 / 2;
            glBufferData(target, GLsizeiptr(room * sizeof(Item)), nullptr, GL_STREAM_DRAW);
        }
        glBufferSubData(target, 0, GLsizeiptr(items.size() * sizeof(Item)), items.data());
    }
};

struct Pipeline {
    Program programs[5] = {
        {picturesCode, false}, {glyphsCode, false}, {boxesCode, true}, {allCode, true}, {solidCode, true}}; // by kind
    Buffers buffers[3]; // frames take turns, so that none waits until the one before has been drawn
    size_t next = 0;
};

// Neighbours of one kind become one call. What covers little joins the shader that can do everything: short shaders are
// for what takes long.
std::vector<Painter::Run> Calls(const std::vector<Painter::Run>& runs, float large) {
    // Joins twice: first equal neighbours, so that their pixels add up before they are judged,
    // then the small stretches that have become Mixed. If large is 100, pictures of 60 and 60 stay
    // a picture call of 120, while letters of 10 and boxes of 5 after them become one Mixed call.
    std::vector<Painter::Run> stretches, calls;
    auto add = [](std::vector<Painter::Run>& to, const Painter::Run& run) {
        if (to.empty() || to.back().kind != run.kind) return to.push_back(run);
        // Only the count grows, which relies on the indices of neighbouring runs following each
        // other directly.
        to.back().count += run.count;
        to.back().pixels += run.pixels;
    };
    for (const auto& run : runs) add(stretches, run);
    for (auto& stretch : stretches) {
        // Solid stays apart, however small, because Draw gives it other blending and depth
        // settings.
        if (stretch.pixels < large && stretch.kind != Kind::Solid) stretch.kind = Kind::Mixed;
        add(calls, stretch);
    }
    return calls;
}

int drawCalls = 0;
} // namespace

void Renderer::Draw(const Painter& painter, int width, int height, const Color& background) {
    static std::optional<Pipeline> made;
    // A new context doesn't know the old buffer's name, which is how the change is noticed.
    if (made && !glIsBuffer(made->buffers[0].vertices)) {
        // The system took the graphics context while the game was in the background.
        made.reset();
        // The atlases' textures went with the old context too; this must happen before Texture()
        // is asked for below.
        Pictures::Images().Forget();
        Fonts::Glyphs().Forget();
    }
    if (!made) made.emplace();
    Pipeline& pipeline = *made;
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D_ARRAY, Pictures::Images().Texture());
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D_ARRAY, Fonts::Glyphs().Texture());

    glViewport(0, 0, width, height);
    glClearColor(background.r * background.a, background.g * background.a, background.b * background.a, background.a);
    // Clearing obeys the depth mask, and the last call of the frame before may have left it off.
    glDepthMask(true);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    glDisable(GL_DITHER);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    // Premultiplied colours are added as they are, over what their opacity leaves of the
    // background.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    pipeline.buffers[pipeline.next++ % std::size(pipeline.buffers)].Fill(painter);

    // A quarter of the screen: 518400 pixels at 1920 x 1080. While there are more than 12 calls
    // the limit doubles, and more stretches become Mixed.
    float large = float(width * height) / 4;
    auto calls = Calls(painter.Runs(), large);
    while (calls.size() > 12) calls = Calls(painter.Runs(), large *= 2);
    for (const auto& call : calls) {
        // What is solid comes first, and spares the graphics chip all that lies hidden below it.
        const bool isSolid = call.kind == Kind::Solid;
        isSolid ? glDisable(GL_BLEND) : glEnable(GL_BLEND);
        // What is blended is tested against the depth but leaves none, so it can't hide what is
        // drawn after it.
        glDepthMask(isSolid);
        const Program& program = pipeline.programs[size_t(call.kind)];
        glUseProgram(program.id);
        // Each program has a size of its own, and the window may have changed since it was last
        // used.
        glUniform2f(program.size, float(width), float(height));
        glDrawElements(GL_TRIANGLES, GLsizei(call.count), GL_UNSIGNED_INT,
                       (const void*)(call.first * sizeof(uint32_t)));
    }
    drawCalls = int(calls.size());
}

Pixels Renderer::Capture(const Painter& painter, int width, int height, const Color& background) {
    int bound = 0;
    // Remembered because the caller's framebuffer need not be number 0.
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
    // Draw relies on the depth test, which does nothing without a depth buffer.
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth);
    Draw(painter, width, height, background);

    Pixels image(width, height);
    std::vector<uint8_t> upsideDown(image.pixels.size());
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.data());
    const size_t row = size_t(width) * 4;
    // OpenGL delivers the bottom row first, Pixels starts at the top: of 100 rows, the image's row
    // 0 is row 99 of what was read.
    for (int y = 0; y < height; ++y) std::memcpy(image.At(0, y), &upsideDown[size_t(height - 1 - y) * row], row);
    // Bound again before the deletion, since deleting a bound framebuffer would leave 0 bound.
    glBindFramebuffer(GL_FRAMEBUFFER, unsigned(bound));
    glDeleteRenderbuffers(1, &target);
    glDeleteRenderbuffers(1, &depth);
    glDeleteFramebuffers(1, &frame);
    return image;
}

int Renderer::DrawCalls() { return drawCalls; }
