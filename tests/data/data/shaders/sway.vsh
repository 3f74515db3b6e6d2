// A curtain in the draught: the upper edge hangs still, the lower one swings by so many points.
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
uniform mat4 u_projection;
uniform float u_time;
uniform float swing;
varying vec4 v_color;
varying vec2 v_texCoord;

void main() {
    vec4 place = a_position;
    place.x += swing * a_texCoord.y * sin(u_time * 1.5);
    gl_Position = u_projection * place;
    v_color = a_color;
    v_texCoord = a_texCoord;
}
