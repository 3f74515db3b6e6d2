// One pass of a blur: each pixel with eight around it.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float maskStep;      // about how far away those lie, in parts of the picture's height
uniform float heightByWidth;

vec4 opposite(vec2 way) { return texture2D(u_texture, v_texCoord + way) + texture2D(u_texture, v_texCoord - way); }

void main() {
    vec2 way = maskStep * vec2(heightByWidth, 1.0);
    // Near and far ones don't lie on one grid, which would show as a pattern after many passes.
    vec2 near = 1.3 * way, far = 2.1 * way;
    vec4 sides = opposite(vec2(near.x, 0.0)) + opposite(vec2(0.0, near.y));
    vec4 corners = opposite(far) + opposite(vec2(far.x, -far.y));
    gl_FragColor = v_color * (texture2D(u_texture, v_texCoord) + sides + corners) / 9.0;
}
