// Draws a picture out into a funnel towards its lower left corner, like a genie that goes back into its bottle.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float distortAmount; // from 0 to 1

void main() {
    float width = 1.0 - min(1.8 * distortAmount, 0.92) * smoothstep(0.0, 1.0, 1.0 - v_texCoord.y);
    float x = v_texCoord.x / width;
    gl_FragColor = v_color * texture2D(u_texture, vec2(x, v_texCoord.y)) * step(x, 1.0);
}
