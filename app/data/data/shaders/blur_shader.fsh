// One pass of a blur: each pixel with eight around it.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float maskStep;      // how far away those lie, in parts of the picture's height
uniform float heightByWidth;

vec4 opposite(vec2 way) { return texture2D(u_texture, v_texCoord + way) + texture2D(u_texture, v_texCoord - way); }

void main() {
    vec2 way = maskStep * vec2(heightByWidth, 1.0);
    vec4 sides = opposite(vec2(way.x, 0.0)) + opposite(vec2(0.0, way.y));
    vec4 corners = opposite(way) + opposite(vec2(way.x, -way.y));
    gl_FragColor = v_color * (4.0 * texture2D(u_texture, v_texCoord) + 2.0 * sides + corners) / 16.0;
}
