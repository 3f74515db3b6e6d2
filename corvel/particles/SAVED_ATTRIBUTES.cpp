/*
 * Reads parts of GL's state on construction and writes them back in restore(), so that drawing in
 * between leaves those settings as they were. Which attributes and texture units are covered
 * follows from the start of a rendering: its vertex format and its number of texture stages.
 * Construct before the drawing and restore after it, on the same GL context.
 */
#include "corvel/particles/SAVED_ATTRIBUTES.h"

#include "engine/render/Gl.h"

SAVED_BUFFER_ATTRIBUTES::SAVED_BUFFER_ATTRIBUTES(unsigned attribute) : attribute_(attribute) {
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_BUFFER_BINDING, &buffer_);
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled_);
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_SIZE, &size_);
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_TYPE, &type_);
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_NORMALIZED, &normalized_);
    glGetVertexAttribiv(attribute, GL_VERTEX_ATTRIB_ARRAY_STRIDE, &stride_);
    glGetVertexAttribPointerv(attribute, GL_VERTEX_ATTRIB_ARRAY_POINTER, &pointer_);
}

void SAVED_BUFFER_ATTRIBUTES::restore() const {
    int bound = 0;
    glGetIntegerv(GL_ARRAY_BUFFER_BINDING, &bound);
    // glVertexAttribPointer takes its buffer from the current GL_ARRAY_BUFFER binding, so the
    // saved buffer is bound for the call and the binding found here is put back.
    glBindBuffer(GL_ARRAY_BUFFER, buffer_);
    glVertexAttribPointer(attribute_, size_, type_, normalized_ != 0, stride_, pointer_);
    glBindBuffer(GL_ARRAY_BUFFER, bound);
    if (enabled_) glEnableVertexAttribArray(attribute_);
    else glDisableVertexAttribArray(attribute_);
}

SAVED_ATTRIBUTES_TEX::SAVED_ATTRIBUTES_TEX(unsigned unit) : unit_(unit) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glGetIntegerv(GL_TEXTURE_BINDING_2D, &texture_);
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, &wrapS_);
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, &wrapT_);
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, &magnified_);
    glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, &minified_);
}

void SAVED_ATTRIBUTES_TEX::restore() const {
    glActiveTexture(GL_TEXTURE0 + unit_);
    // Wrapping and filters belong to the texture, not the unit, so the texture must be bound
    // before they are set.
    glBindTexture(GL_TEXTURE_2D, texture_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrapS_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrapT_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, magnified_);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, minified_);
}

SAVED_ATTRIBUTES::SAVED_ATTRIBUTES(const engine::MagicRenderingStart& start) {
    glGetBooleanv(GL_DEPTH_WRITEMASK, &depthWrite_);
    depthTest_ = glIsEnabled(GL_DEPTH_TEST);
    // Must come before the textures are taken down, as each of those switches the unit.
    glGetIntegerv(GL_ACTIVE_TEXTURE, &unit_);
    glGetIntegerv(GL_CURRENT_PROGRAM, &program_);
    // The locations that MP_TECHNIQUE binds: with a colour and two coordinate sets they are 0, 1,
    // 2 and 3.
    attributes_.emplace_back(0);
    if (start.format.flags & 1) attributes_.emplace_back(1);
    for (int i = 0; i < start.format.coordinateSets; ++i) attributes_.emplace_back(2 + i);
    for (int i = 0; i < start.textureStages; ++i) textures_.emplace_back(i);
}

void SAVED_ATTRIBUTES::restore() const {
    glDepthMask(depthWrite_);
    if (depthTest_) glEnable(GL_DEPTH_TEST);
    else glDisable(GL_DEPTH_TEST);
    for (const auto& attribute : attributes_) attribute.restore();
    for (const auto& texture : textures_) texture.restore();
    // After the textures, whose restoring switches units.
    glActiveTexture(unit_);
    glUseProgram(program_);
}
