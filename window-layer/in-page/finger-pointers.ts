// Runs in the pages' own world. Most sites and apps let things be dragged by pointer events, and the engine makes none of a
// finger.
import { sendFingerPointers } from '../../shared/design-system/base/finger-pointers'

// The engine has these only where there is a touch screen.
if ('ontouchstart' in window) sendFingerPointers()
