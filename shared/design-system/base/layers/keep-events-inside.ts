import type { KeyboardEvent } from 'react'
import { stopPropagation } from '../press/stop-propagation'

/**
 * For a panel whose trigger may stand in a row or card that answers to presses: React hands on what happens in the
 * panel as if it had happened there. Escape and Tab go on, since the layers around need them.
 */
export const KEEP_EVENTS_INSIDE = {
  onClick: stopPropagation,
  onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Escape' && event.key !== 'Tab') event.stopPropagation()
  },
}
