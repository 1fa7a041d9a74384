import type { DesktopWindow } from '@quendal/window-layer/port'
import type { AccountSwitch } from '../account'
import { brandPointer, linkScheme } from '../brand'
import { recording } from '../errors'
import { type Pointer, pointerKey, pointersInArgs, withRememberedForm } from '../pointer'
import type { Services } from '../services'
import { signedInCode } from '../sign-in'
import type { AppWindows, FirstScreenWindow } from '../windows'

export interface OpenerHost extends Pick<Services, 'brand' | 'installed' | 'record' | 'state'> {
  readonly windows: AppWindows
  readonly firstScreen: FirstScreenWindow
  readonly accountSwitch: AccountSwitch
  readonly finishSignIn: (code: string) => Promise<void>
}

export interface OpenOptions {
  /** The app whose strip chose this one, and whose window it replaces. */
  readonly inPlaceOf?: string
  readonly behindHome?: boolean
}

/** Every way of opening an app ends here. */
export class Opener {
  readonly #host: OpenerHost

  constructor(host: OpenerHost) {
    this.#host = host
  }

  open(asked: Pointer, options: OpenOptions = {}): void {
    void recording(this.#host.record, { what: 'could-not-open' }, () => this.#open(asked, options))
  }

  /** For a copy that is running. A sign-in code counts as something opened, and then nothing else is. */
  openFromArgs(args: readonly string[]): boolean {
    return this.landCodes(args) || this.openLinks(args)
  }

  /** Answers whether there was a sign-in return link. */
  landCodes(args: readonly string[]): boolean {
    const { brand, record, finishSignIn } = this.#host
    const codes = args.flatMap((arg) => signedInCode(arg, linkScheme(brand)) ?? [])
    for (const code of codes) void recording(record, { what: 'sign-in-failed' }, () => finishSignIn(code))
    return codes.length > 0
  }

  /** Answers whether there was an app link. */
  openLinks(args: readonly string[]): boolean {
    const pointers = this.pointersIn(args)
    for (const pointer of pointers) this.open(pointer)
    return pointers.length > 0
  }

  /** A stamped build opens its own app, whatever it is given. */
  pointersIn(args: readonly string[]): readonly Pointer[] {
    const { brand } = this.#host
    return brand ? [brandPointer(brand)] : pointersInArgs(args)
  }

  /** For when no app window is open. */
  showAnApp(): void {
    const { brand, installed, firstScreen } = this.#host
    const last = brand ? undefined : installed.last()
    if (last) this.open(last.pointer)
    else firstScreen.show()
  }

  async #open(asked: Pointer, { inPlaceOf, behindHome }: OpenOptions): Promise<void> {
    const { brand, installed, state, windows, firstScreen, accountSwitch } = this.#host
    const key = pointerKey(asked)
    // The rest of a removal would take the new window's profile from under it.
    if (state.removals.has(key) && !accountSwitch.isHeld(key)) await state.removals.get(key)
    if (state.quitting) return
    firstScreen.backToWelcome()
    if (accountSwitch.isHeld(key)) return firstScreen.show()

    installed.setLast(key)
    const opening = windows.openApp(withRememberedForm(asked, installed.get(key)?.pointer), inPlaceOf)
    const first = windows.get(key)?.window
    // Only now that the app has a window: a stamped build quits with its last one.
    if (brand && first) firstScreen.window?.close()
    if (behindHome && first) this.#keepHomeInFrontOf(first)
    const final = await opening
    if (behindHome && final !== first) this.#keepHomeInFrontOf(final)
  }

  #keepHomeInFrontOf(window: DesktopWindow): void {
    const focusHome = () => this.#host.firstScreen.window?.focus()
    if (window.isVisible()) focusHome()
    else window.once('shown', () => setImmediate(focusHome))
  }
}
