import { createHash } from 'node:crypto'
import { pictures } from '../pictures'
import type { Drawing, Page, Picture } from '../port'
import type { ContentOf, SystemState, ToHost } from '../wire'

/**
 * What becomes of a load: it succeeds, never ends, fails with a code, is redirected, or really goes out through the
 * page's profile (with its cookies and the page-load headers; each redirect is asked about anew).
 */
export type LoadOutcome = 'succeed' | 'hang' | 'network' | { readonly fail: number } | { readonly redirect: string }

/**
 * Says what each request of a load does, by its address as the port names it. It may take its time; without a result
 * the default counts.
 */
type LoadScript = (address: string, page: Page) => LoadOutcome | undefined | Promise<LoadOutcome | undefined>

type ShownDialog = ContentOf<ToHost['dialog.show']> & {
  readonly open: boolean
  /** Presses the button of that label or index. */
  press(button: string | number): Promise<void>
  close(): Promise<void>
}

const SCREEN = { x: 0, y: 0, width: 1920, height: 1080 }

/** One opaque colour, which differs with the markup. */
function paintPlainly({ markup, size }: Drawing): Picture {
  const colour = Buffer.from([...createHash('sha256').update(markup).digest().subarray(0, 3), 255])
  return pictures.fromPixels(size, Buffer.alloc(size.width * size.height * 4, colour))
}

/** What outlives a host: the computer's state, what it has seen, and a test's scripts. Tests read and set all of it. */
export class FakeComputer {
  /** Change it with `changeSystem`, which tells the application. */
  system: SystemState = {
    displays: [{ bounds: SCREEN, workArea: SCREEN }],
    dark: false,
    textScale: 1,
    online: true,
    notifications: true,
    menuBarHeight: 0,
  }
  clipboard = ''
  dockIcon: string | null = null
  /** Every address that the system browser was opened with. */
  readonly opened: string[] = []
  readonly linkSchemes: string[] = []
  /** Every dialog shown, closed or not. */
  readonly dialogs: ShownDialog[] = []
  readonly notifications: { readonly title: string; readonly body: string }[] = []
  readonly drawings: Drawing[] = []
  /** The names of the profiles that were emptied. */
  readonly emptied: string[] = []
  /** What the layer wrote to the error console. */
  readonly problems: string[] = []

  onLoad: LoadScript = () => undefined
  /** Gives the result of `page.evaluate`; a throw rejects it. */
  onEvaluate: (expression: string, page: Page) => unknown = () => undefined
  /** Plays the system browser; a throw means that there is none. */
  onOpen: (address: string) => void = () => {}
  /** Presses a dialog's button at once, by its label or index. Without a result the dialog stays open. */
  onDialog: (dialog: ShownDialog) => string | number | undefined = () => undefined
  /** Asked when a person closes the page's window, or quits. False: the page is still saving, and the person waits. */
  onLeave: (page: Page) => boolean | Promise<boolean> = () => true
  /** Asked when a person ends the application. False: a file is still being saved, and they would rather have that. */
  onQuit: () => boolean = () => true
  /** Paints an off-screen drawing; null paints nothing, ever, and a throw fails its load. */
  onDraw: (drawing: Drawing) => Picture | null = paintPlainly
  /** Asked before each use of a cookie jar; a throw makes that use fail. */
  onCookies: (use: 'get' | 'store' | 'remove' | 'flush', profile: string) => void = () => {}
  /** Asked when a profile is being emptied, which may take its time. */
  onEmpty: (profile: string) => unknown = () => {}

  /** The emptying of no kept profile ends until the function returned is called. */
  holdEmptying(): () => void {
    const { promise, resolve } = Promise.withResolvers<void>()
    this.onEmpty = (profile) => (profile === '' ? undefined : promise)
    return resolve
  }
}
