/*
 * Answers the requests for dialogs, clipboard, notifications, links and drawings by recording them
 * on the computer and running the test's scripts. An open dialog, or a drawing without a picture,
 * leaves its request unanswered until it is ended.
 */
import type { Picture } from '../../port'
import type { HandlersOf, ToHost } from '../../wire'
import type { FakeWorld } from './world'

type Subjects = 'dialog' | 'clipboard' | 'notification' | 'keyring' | 'system' | 'drawing'

/** What a host does besides windows, pages and profiles. `drawings` holds the open ones. */
export function serviceHandlers(
  { computer, activity }: FakeWorld,
  drawings: Map<number, Picture | null>,
): HandlersOf<ToHost, Subjects> {
  /** Ends the wait for a paint that never comes. */
  const endWaits = new Map<number, (error: Error) => void>()
  return {
    'dialog.show': (content) =>
      new Promise((resolve) => {
        // Marks the dialog closed and answers the host's request with the button's index, or null
        // for a close. The promise returned is for the test, which can wait for what follows from
        // the answer.
        const end = (answer: number | null) => {
          dialog.open = false
          resolve(answer)
          return activity.quiet()
        }
        const press = (button: string | number) => {
          const index = typeof button === 'number' ? button : content.buttons.indexOf(button)
          // An unknown label has index -1 and ends up here too. When `onDialog` names it, the
          // throw rejects the dialog's request.
          if (content.buttons[index] === undefined) throw new Error(`the dialog has no button ${button}`)
          return end(index)
        }
        const dialog = { ...content, open: true, press, close: () => end(null) }
        computer.dialogs.push(dialog)
        const button = computer.onDialog(dialog)
        if (button !== undefined) void press(button)
      }),
    'dialog.close': ({ id }) => void computer.dialogs.find((dialog) => dialog.open && dialog.id === id)?.close(),
    'clipboard.read': () => computer.clipboard,
    'clipboard.write': ({ text }) => {
      computer.clipboard = text
    },
    'notification.show': (notification) => void computer.notifications.push(notification),
    // Never asked: the fake layer has a cipher of its own, which can behave as no real host does.
    'keyring.key': () => 'none',
    'system.may-quit': () => computer.onQuit(),
    'system.open': ({ address }) => {
      // Runs first, so an address whose opening throws is not recorded as opened.
      computer.onOpen(address)
      computer.opened.push(address)
    },
    'system.register-scheme': ({ scheme }) => void computer.linkSchemes.push(scheme),
    'drawing.open': ({ drawing, markup, size }) => {
      computer.drawings.push({ markup, size })
      drawings.set(drawing, computer.onDraw({ markup, size }))
    },
    'drawing.paint': ({ drawing }) => {
      const picture = drawings.get(drawing)
      // Undefined means not open, while null means open with nothing to paint: then the promise
      // stays pending until `drawing.close` rejects it.
      if (picture === undefined) throw new Error('the drawing is gone')
      return picture
        ? Buffer.from(picture.toPng()).toString('base64')
        : new Promise((_paint, end) => endWaits.set(drawing, end))
    },
    'drawing.close': ({ drawing }) => {
      endWaits.get(drawing)?.(new Error('the drawing is gone'))
      endWaits.delete(drawing)
      drawings.delete(drawing)
    },
  }
}
