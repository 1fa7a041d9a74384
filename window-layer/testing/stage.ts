import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import type { DesktopWindow, Emits, Page, PagePreferences, WindowLayer, WindowOptions } from '../port'
import type { Site } from './site'

/** What a page can do. On the fake these are its controls; on the real host, scripts and real input. */
export interface PageActor {
  navigate(address: string): Promise<unknown>
  /** Adds a frame. */
  navigateFrame(address: string): Promise<unknown>
  pushAddress(address: string): Promise<unknown>
  openWindow(address: string): Promise<unknown>
  /** On the channel "ask". */
  ask(...args: readonly unknown[]): Promise<unknown>
  /** The payloads that reached it on the channel "event". */
  heard(): Promise<readonly unknown[]>
  /** The status and text, or "failed". */
  fetchOwn(address: string): Promise<readonly [number, string] | 'failed'>
  /** The markup that was put into its refused frames. */
  frameNotices(): Promise<readonly string[]>
  /** Such as "Ctrl+j". */
  press(keys: string): Promise<unknown>
  /** The letters that got through to it. */
  typed(): Promise<string>
  crash(): Promise<unknown>
}

/** One run of the layer, with the world around it. */
export interface Run {
  readonly layer: WindowLayer
  page(page: Page): PageActor
  pressCloseButton(window: DesktopWindow): Promise<void>
  answerDialog(how: 'default' | 'close'): Promise<void>
  killHost(): Promise<void>
  exitStatus(): number | null
  /** The addresses that the system browser was opened with. */
  opened(): readonly string[]
}

export interface RunOptions {
  readonly dataFolder?: string
  readonly args?: readonly string[]
  readonly keyring?: boolean
}

/** The fake or the real host. A run ends with its test. */
export interface Side {
  site(): Site
  start(options?: RunOptions): Promise<Run>
}

export function folderWith(files: Readonly<Record<string, string>>): string {
  const folder = temporaryFolder()
  for (const [name, text] of Object.entries(files)) {
    mkdirSync(dirname(join(folder, name)), { recursive: true })
    writeFileSync(join(folder, name), text)
  }
  return folder
}

const BRIDGE = `
  bridgeWorld.expose('bridge', {
    ask: { ask: 'ask' },
    onEvent: { listen: 'event', payload: true },
    onSignal: { listen: 'event' },
  })
  bridgeWorld.tell('hello', bridgeWorld.scheme)`

export const testBridge = () => join(folderWith({ 'bridge.js': BRIDGE }), 'bridge.js')

/** A shown window with one view that fills it. */
export function openWindow(
  { windows }: WindowLayer,
  preferences: PagePreferences = {},
  options?: Partial<WindowOptions>,
) {
  const window = windows.create({ title: 'A window', contentSize: { width: 600, height: 400 }, ...options })
  const view = windows.createView(preferences)
  window.addView(view)
  view.setBounds({ x: 0, y: 0, ...window.contentSize() })
  window.show()
  view.page.focus()
  return { window, view, page: view.page }
}

/** Notes these events as they come: the name, then whatever arguments are texts. */
export function noteEvents<Events extends Record<keyof Events, readonly unknown[]>>(
  emitter: Emits<Events>,
  names: readonly NoInfer<keyof Events>[],
  notes: string[] = [],
): string[] {
  for (const name of names) {
    emitter.on(name, (...args) => notes.push([name, ...args.filter((arg) => typeof arg === 'string')].join(' ')))
  }
  return notes
}
