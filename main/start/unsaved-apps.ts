import { textFieldOf } from '@quendal/kit/unknown-value'
import type { WindowLayer } from '@quendal/window-layer/port'

const NO_ROOM: readonly string[] = ['ENOSPC', 'EDQUOT']

/**
 * Tells once that the disk is full, if that is why something was not written. The engine says nothing when it cannot keep
 * what people write in an app, which is then gone after the quit.
 */
export function fullDiskTeller({ dialogs }: Pick<WindowLayer, 'dialogs'>): (error: unknown) => void {
  let told = false
  return (error) => {
    if (told || !NO_ROOM.includes(textFieldOf(error, 'code'))) return
    told = true
    const detail = 'What you write in an app now may be gone once you quit. Make some room first.'
    void dialogs.message({ type: 'warning', message: 'The disk is full', detail })
  }
}
