import { textFieldOf } from '@quendal/kit/unknown-value'
import type { WindowLayer } from '@quendal/window-layer/port'

/** The codes of what fails on a full disk. */
const NO_ROOM: readonly string[] = ['ENOSPC', 'EDQUOT']

/**
 * Hears why the list of apps could not be saved. That happens at each change of a window, so each reason counts once. Of a full
 * disk the person is told as well: the engine says nothing when it cannot keep what people write in an app, which is then gone
 * after the quit.
 */
export function unsavedAppsListener(
  { app, dialogs }: Pick<WindowLayer, 'app' | 'dialogs'>,
  record: (error: unknown) => void,
): (error: unknown) => void {
  const known = new Set<string>()
  return (error) => {
    const reason = textFieldOf(error, 'code')
    if (known.has(reason)) return
    known.add(reason)
    record(error)
    if (!NO_ROOM.includes(reason)) return
    const lost = 'What you write in an app now may be gone once you quit.'
    const detail = `${lost} Copy what you need, make some room, and then open ${app.name} again.`
    void dialogs.message({ type: 'warning', message: 'The disk is full', detail })
  }
}
