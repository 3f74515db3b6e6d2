// Lets a picture's outline melt away, and leaves its inside as it is.
varying vec4 v_color;
varying vec2 v_texCoord;
uniform sampler2D u_texture;
uniform float maskStep;      // the width of the margin, in parts of the picture's height
uniform float heightByWidth;

float opposite(vec2 way) { return texture2D(u_texture, v_texCoord + way).a + texture2D(u_texture, v_texCoord - way).a; }

void main() {
    float around = (opposite(vec2(maskStep * heightByWidth, 0.0)) + opposite(vec2(0.0, maskStep))) / 4.0;
    vec4 colour = texture2D(u_texture, v_texCoord);
    gl_FragColor = v_color * colour * min(around / max(colour.a, 0.004), 1.0);
}
