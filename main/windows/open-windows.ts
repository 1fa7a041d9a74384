import type { ListBox } from '@quendal/bridges/contract'
import type { DesktopWindow, Page } from '@quendal/window-layer/port'
import type { Services } from '../services'
import { type InstalledEntry, shownName } from '../store'
import type { AppWindow, QuickWindow } from './app-window'
import { frontApp } from './front-app'

type Host = Pick<Services, 'layer' | 'installed' | 'state'>

/** Which window each app has. An app has one at most, and a window that has lost its key changes nothing more. */
export class OpenWindows {
  /** The apps whose latest answer in this run was a 404. */
  readonly missing = new Set<string>()

  readonly #host: Host
  readonly #open = new Map<string, AppWindow>()
  /** The latest last. */
  readonly #broughtForward = new Set<string>()

  constructor(host: Host) {
    this.#host = host
  }

  /** In the order opened. */
  all(): AppWindow[] {
    return [...this.#open.values()]
  }

  count(): number {
    return this.#open.size
  }

  get(key: string | null): AppWindow | undefined {
    return key === null ? undefined : this.#open.get(key)
  }

  quick(key: string): QuickWindow | undefined {
    const entry = this.get(key)
    return entry?.form === 'quick' ? entry : undefined
  }

  /** The question to ask again after every wait. */
  isCurrent(entry: AppWindow): boolean {
    return this.get(entry.key) === entry
  }

  keyOfWindow(window: DesktopWindow | null): string | null {
    return this.all().find((entry) => entry.window === window)?.key ?? null
  }

  stripKeyOf(page: Page): string | null {
    return this.all().find(({ strip }) => strip?.page === page)?.key ?? null
  }

  focusedKey(): string | null {
    return this.keyOfWindow(this.#host.layer.windows.focused())
  }

  frontKey(): string | null {
    const anyFocused = this.#host.layer.windows.focused() !== null
    return frontApp(this.focusedKey(), anyFocused, [...this.#broughtForward], [...this.#open.keys()])
  }

  companyHostOf(key: string): string | null {
    return this.quick(key)?.opened?.companyHost ?? this.#host.installed.get(key)?.answer?.companyHost ?? null
  }

  shownName(entry: InstalledEntry): string {
    return shownName(entry, this.missing.has(entry.key))
  }

  setStripOpen(key: string, open: boolean, box?: ListBox): void {
    const entry = this.get(key)
    entry?.strip?.setOpen(open, box)
    if (!open) entry?.page.focus()
  }

  stripsChanged(): void {
    for (const { strip } of this.all()) strip?.changed()
  }

  /** Gives the key to this window, in the place of any that had it, and installs its app. */
  add(entry: AppWindow): void {
    const { key, pointer, window } = entry
    const replaced = this.get(key)
    this.#open.set(key, entry)
    window.on('focus', () => {
      this.#broughtForward.delete(key)
      this.#broughtForward.add(key)
    })
    window.once('closed', () => this.#drop(entry))
    this.retire(replaced, window)
    this.#host.installed.upsert({ key, pointer, open: true })
  }

  /** The next window takes the old one's place on the screen. */
  retire(old: AppWindow | undefined, next: DesktopWindow): void {
    if (!old || old.window.isDestroyed() || old.window === next) return
    next.setBounds(old.window.bounds())
    old.window.hide()
    this.#drop(old)
    // Its strip may be the page whose ask is being answered.
    setImmediate(() => old.window.destroy())
  }

  /** Without keeping its bounds. */
  close(key: string): void {
    this.get(key)?.window.destroy()
  }

  #drop(entry: AppWindow): void {
    const { installed, state } = this.#host
    if (!this.isCurrent(entry)) return
    this.#open.delete(entry.key)
    // The next start goes by the mark of a window that was open at the quit.
    if (!state.quitting) installed.setOpen(entry.key, false)
  }
}
