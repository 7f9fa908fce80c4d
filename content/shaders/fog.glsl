// Draws fog as a layer of round clouds, from the mask that a FogMask component provides.

uniform float time;
uniform sampler2D fogMask;     // the density
uniform sampler2D fogPuffs;    // drawn by `puffs.glsl`
uniform vec3 fogMaskCorner;    // the world position of the mask's lower left corner
uniform float veil;            // 0 draws the clouds on the ground, 1 the haze in front of what stands in them

const vec3 Light = vec3(0.985, 0.992, 1.0);
const vec3 Shade = vec3(0.72, 0.82, 0.92);

// The cells at the map's edge continue beyond it.
float Density(vec2 place) { return texture(fogMask, (place - fogMaskCorner.xz) / vec2(textureSize(fogMask, 0))).r; }

// Returns the height of a field of overlapping puffs, from 0 to 1, and how much light the highest puff gets there.
vec2 Puffs(vec2 p) { return texture(fogPuffs, p / 16.0).rg; }

void main() {
    vec2 place = world.xz;
    float density = Density(place);
    if (density <= 0.0) discard;
    if (veil > 0.5) {
        // The haze spares the tops of things that stand on open land in front of the fog.
        float deep = min(density, min(Density(place - 1.0), Density(place - 2.2)));
        pixel = vec4(Light, 1) * 0.25 * smoothstep(0.4, 1.0, deep) * tint;
        return;
    }
    // These axes run to the right and upwards on the screen, so the puffs look round. The two layers drift apart slowly.
    vec2 onScreen = vec2(place.x - place.y, (place.x + place.y) * 0.8) * 0.707;
    vec2 drift = time * vec2(0.02, 0.004);
    vec2 large = Puffs(onScreen / 2.6 + drift), small = Puffs(onScreen / 1.1 - drift);
    float cover = density - 0.55 * (1.0 - small.x) - 0.35 * (1.0 - large.x);
    vec3 color = mix(Shade, Light, 0.7 * large.y + 0.3 * small.y);
    pixel = vec4(color, 1) * (0.7 * smoothstep(0.3, 0.38, cover) + 0.17 * smoothstep(0.3, 0.8, cover)) * tint;
}
