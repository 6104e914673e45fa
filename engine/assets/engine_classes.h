// Each folder of the engine registers its classes and kinds of files in its class_list.cc.
#pragma once

namespace game {

class ClassRegistry;
class DescribedObject;

void RegisterAnimationClasses(ClassRegistry& classes);
void RegisterAudioClasses(ClassRegistry& classes);
void RegisterCanvasClasses(ClassRegistry& classes);
void RegisterEffectClasses(ClassRegistry& classes);
void RegisterGraphicsClasses(ClassRegistry& classes);
void RegisterModelClasses(ClassRegistry& classes);
void RegisterTextClasses(ClassRegistry& classes);
void RegisterWidgetClasses(ClassRegistry& classes);

/// Whether the component takes part in a canvas, so that its object gets a `RectTransform` if its template names none.
bool NeedsRectTransform(const DescribedObject& component);

}  // namespace game
