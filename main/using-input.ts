import type { InputKind } from '@quendal/window-layer/port'

/** The input that means a person has begun to use a page. A pointer that moves over it does not. */
export const USING_INPUT: ReadonlySet<InputKind> = new Set([
  'mouseDown',
  'keyDown',
  'rawKeyDown',
  'char',
  'mouseWheel',
  'touchStart',
  'gestureScrollBegin',
  'drop',
])

/** A finger or a button that goes down. */
export const POINTER_PRESSES: ReadonlySet<InputKind> = new Set(['mouseDown', 'touchStart'])
