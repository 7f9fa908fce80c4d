// Draws beaches and water over the grass, from the mask that a Shoreline component provides.

uniform float time;
uniform sampler2D waterMask;
uniform vec3 waterMaskCorner;  // the world position of the mask's lower left corner
uniform float beach;           // 0 gives narrow river banks, 1 gives wide beaches

const vec4 WetGrass = vec4(0.05, 0.1, 0.006, 0.2);  // premultiplied
const vec3 Sand = vec3(0.949, 0.875, 0.651);
const vec3 WetSand = vec3(0.886, 0.788, 0.549);
const vec3 Shallows = vec3(0.561, 0.839, 0.949);
const vec3 Water = vec3(0.424, 0.773, 0.910);
const vec3 DeepWater = vec3(0.333, 0.706, 0.878);
const vec3 Foam = vec3(0.925, 0.976, 1.0);
const float WaterLine = 0.55;

// Reads the mask with quadratic B-spline weights, so that its contour lines have no corners.
vec2 Mask(vec2 place) {
    vec2 texel = place - waterMaskCorner.xz, f = fract(texel);
    vec2 weights[3] = vec2[](0.5 * (1.0 - f) * (1.0 - f), 0.5 + f * (1.0 - f), 0.5 * f * f);
    ivec2 first = ivec2(floor(texel)) - 1, last = textureSize(waterMask, 0) - 1;
    vec2 sum = vec2(0);
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < 3; ++x) {
            sum += texelFetch(waterMask, clamp(first + ivec2(x, y), ivec2(0), last), 0).rg * weights[x].x * weights[y].y;
        }
    }
    return sum;
}

// Returns 1 where `value` is above `edge` and 0 where it is below, with a transition of one pixel.
float Above(float value, float edge) { return clamp((value - edge) / max(fwidth(value - edge), 1e-5) + 0.5, 0.0, 1.0); }

// Returns smooth irregular hills between -1 and 1.
float Hills(vec2 p) { return (sin(p.x + 1.7 * sin(p.y * 0.63)) + sin(p.y * 1.13 + 1.3 * sin(p.x * 0.71))) * 0.5; }

// Returns the opacity of the small waves that come and go on open water. They lie horizontally on the screen.
float Waves(vec2 place) {
    vec2 p = vec2(place.x - place.y + time * 0.12, place.x + place.y) / vec2(2.6, 1.9);
    float pixelSize = fwidth(p.y);
    p.x += floor(p.y) * 0.37;
    float seed = fract(sin(dot(floor(p), vec2(12.9898, 78.233))) * 437.585);
    vec2 inCell = fract(p) - vec2(0.5, 0.25 + 0.5 * seed);
    float life = max(sin(time * 0.6 + seed * 40.0), 0.0);
    float thickness = 0.035 * (1.0 - inCell.x * inCell.x / 0.05) * life;
    float offLine = abs(inCell.y + 0.022 * cos(inCell.x * 30.0));
    return clamp((thickness - offLine) / pixelSize + 0.5, 0.0, 1.0) * life;
}

void main() {
    vec2 place = world.xz;
    vec2 mask = Mask(place);
    float wetness = mask.r, depth = mask.g, wobble = Hills(place * 1.3);

    float sandiness = mix(wetness - 0.27 + 0.05 * wobble, depth - 0.17 + 0.015 * wobble, beach);
    vec4 color = WetGrass * Above(sandiness, mix(-0.04, -0.015, beach));
    color = mix(color, vec4(Sand, 1), Above(sandiness, 0.0));
    color = mix(color, vec4(WetSand, 1), Above(wetness, WaterLine - 0.07));

    float lap = sin(time * 1.1 + 2.5 * Hills(place * 0.6));
    vec3 water = mix(Shallows, Water, Above(wetness, 0.73 + 0.015 * wobble));
    water = mix(water, DeepWater, smoothstep(0.7, 1.0, depth));
    water = mix(water, Foam, 0.55 * Waves(place) * smoothstep(0.7, 0.8, wetness));
    water = mix(Foam, water, 0.25 + 0.75 * Above(wetness, WaterLine + 0.035 + 0.006 * lap));
    color = mix(color, vec4(water, 1), Above(wetness, WaterLine + 0.016 * lap));

    pixel = color * tint;
}
