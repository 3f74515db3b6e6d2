// Lets the middle of a picture swell towards the player.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float fishEyeCoef; // 0: flat

void main() {
    vec2 fromMiddle = v_texCoord - 0.5;
    float nearness = 1.0 - 2.0 * dot(fromMiddle, fromMiddle);
    gl_FragColor = v_color * texture2D(u_texture, 0.5 + fromMiddle / (1.0 + fishEyeCoef * nearness));
}
