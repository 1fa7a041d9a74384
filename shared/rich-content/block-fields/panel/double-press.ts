import { doublePressBeganAt } from '@quendal/design-system/press/double-press'
import type { MouseEvent } from 'react'

/** Whether the click ends a double press. One that a key has made never does. */
export const isSecondHalf = ({ detail }: MouseEvent): boolean => detail > 0 && doublePressBeganAt() !== undefined
