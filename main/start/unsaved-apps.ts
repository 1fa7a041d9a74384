import { textFieldOf } from '@quendal/kit/unknown-value'
import { NO_ROOM, tryToWrite, type WindowLayer } from '@quendal/window-layer/port'

const LOOK_EVERY_MS = 60_000

/**
 * Hears why the list of apps could not be saved. That happens at each change of a window, so each reason counts once.
 *
 * Of a full disk the person is told as well: the engine says nothing when it cannot keep what people write in an app, which
 * is then gone after the quit. It can fill while they write and no window changes, and again once they have made room, so it is
 * also tried each minute.
 */
export function unsavedAppsListener(
  { app, clock, dialogs }: Pick<WindowLayer, 'app' | 'clock' | 'dialogs'>,
  record: (error: unknown) => void,
): (error: unknown) => void {
  const known = new Set<string>()
  const hear = (error: unknown) => {
    const reason = textFieldOf(error, 'code')
    if (known.has(reason)) return
    known.add(reason)
    record(error)
    if (!NO_ROOM.includes(reason)) return
    const lost = 'What you write in an app now may be gone once you quit.'
    const detail = `${lost} Copy what you need, make some room, and then open ${app.name} again.`
    void dialogs.message({ type: 'warning', message: 'The disk is full', detail })
  }
  clock.every(LOOK_EVERY_MS, () => {
    try {
      tryToWrite(app.dataFolder())
      for (const reason of NO_ROOM) known.delete(reason)
    } catch (error) {
      hear(error)
    }
  })
  return hear
}
