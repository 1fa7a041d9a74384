import { setTimeout as pause } from 'node:timers/promises'
import { pictures } from '@quendal/window-layer/pictures'
import type { Bounds, Picture } from '@quendal/window-layer/port'
import { ProgramStarter } from './processes'

const GIVE_UP_MS = 90_000

/** Two presses so soon and so near are the halves of a double press to the application. */
const DOUBLE_PRESS = { ms: 500, pixels: 20 }

/** Sooner, a dialog may take a key for the second half of an earlier press, or for a part of what somebody is writing. */
const READING_MS = 700

/** Asks again and again until there is an answer. */
export async function until<Found>(what: string, look: () => Promise<Found | undefined>): Promise<Found> {
  for (const end = Date.now() + GIVE_UP_MS; Date.now() < end; await pause(25)) {
    const found = await look()
    if (found !== undefined) return found
  }
  throw new Error(`waited in vain for ${what}`)
}

export interface ScreenWindow {
  readonly id: string
  readonly title: string
  /** As "instance.class". */
  readonly windowClass: string
}

/** What a person does and sees on a desktop: real keys and real presses, through the X server. */
export class Hands {
  readonly env: NodeJS.ProcessEnv
  readonly #programs: ProgramStarter
  #lastClick = { at: 0, x: 0, y: 0 }

  constructor(env: NodeJS.ProcessEnv) {
    this.env = env
    this.#programs = new ProgramStarter(env)
  }

  /** Runs a program on this desktop and answers its output. */
  async run(program: string, ...args: readonly (string | number)[]): Promise<string> {
    return (await this.#programs.run(program, ...args)).toString()
  }

  /** The windows that the window manager holds: shown or minimised. */
  async windows(): Promise<ScreenWindow[]> {
    // It fails when a window closes while it is listing, and before the first one has opened.
    const list = await this.run('wmctrl', '-lx').catch(() => '')
    return [...list.matchAll(/^(\S+) +\S+ +(.*?) {2,}\S+ (.*)$/gm)].map(
      ([, id = '', windowClass = '', title = '']) => ({
        id: String(Number(id)),
        windowClass,
        title,
      }),
    )
  }

  /** Waits for the window with that title. */
  async window(title: string | RegExp): Promise<ScreenWindow> {
    const matches = (window: ScreenWindow) =>
      typeof title === 'string' ? window.title === title : title.test(window.title)
    let there: ScreenWindow[] = []
    try {
      return await until(`the window "${title}"`, async () => {
        there = await this.windows()
        return there.find(matches)
      })
    } catch (error) {
      throw new Error(`there were only ${JSON.stringify(there.map((window) => window.title))}`, { cause: error })
    }
  }

  /** Brings the window forward, and waits until it has the keyboard. */
  async activate({ id, title }: ScreenWindow): Promise<void> {
    await until(`the focus of "${title}"`, async () => {
      await this.run('xdotool', 'windowactivate', id)
      return (await this.run('xdotool', 'getwindowfocus').catch(() => '')).trim() === id || undefined
    })
  }

  /** Presses the close button of its title bar. */
  async close({ id }: ScreenWindow): Promise<void> {
    await this.run('wmctrl', '-ic', id)
  }

  /** Where the inside of its frame lies on the screen. */
  async areaOf({ id }: ScreenWindow): Promise<Bounds> {
    const facts = await this.run('xwininfo', '-id', id)
    const read = (label: string) => Number(new RegExp(`${label}: +(-?\\d+)`).exec(facts)?.[1])
    return { x: read('upper-left X'), y: read('upper-left Y'), width: read('Width'), height: read('Height') }
  }

  /** Keys in X's words, one after the other: `press('ctrl+j', 'Return')`. */
  async press(...keys: readonly string[]): Promise<void> {
    await this.run('xdotool', 'key', ...keys)
  }

  async read(dialog: ScreenWindow): Promise<void> {
    await this.activate(dialog)
    await pause(READING_MS)
  }

  /** Reads a dialog, and then presses these keys in it. */
  async answer(dialog: ScreenWindow, ...keys: readonly string[]): Promise<void> {
    await this.read(dialog)
    await this.press(...keys)
  }

  async type(text: string): Promise<void> {
    await this.run('xdotool', 'type', '--', text)
  }

  /** A press by itself, at a point inside the window's frame: the menu bar, if there is one, begins at 0. */
  async click(
    window: ScreenWindow,
    { x, y }: { x: number; y: number },
    button: 'left' | 'right' = 'left',
  ): Promise<void> {
    const area = await this.areaOf(window)
    const point = { x: Math.round(area.x + x), y: Math.round(area.y + y) }
    const last = this.#lastClick
    const isNear = Math.hypot(point.x - last.x, point.y - last.y) < DOUBLE_PRESS.pixels
    if (isNear) await pause(Math.max(0, last.at + DOUBLE_PRESS.ms - Date.now()))
    await this.run('xdotool', 'mousemove', point.x, point.y, 'click', button === 'left' ? 1 : 3)
    this.#lastClick = { at: Date.now(), ...point }
  }

  /** The whole screen, or what it shows where the window is. */
  async screenshot(window?: ScreenWindow): Promise<Picture> {
    const file = await this.#programs.run('import', '-silent', '-window', 'root', '-quality', 10, 'png:-')
    const screen = pictures.decode(file)
    if (!screen) throw new Error('the screen could not be read')
    return window ? screen.crop(await this.areaOf(window)) : screen
  }
}

/** As "#rrggbb". */
export const colorAt = (picture: Picture, x: number, y: number) =>
  `#${Buffer.from(picture.crop({ x, y, width: 1, height: 1 }).pixels().subarray(0, 3)).toString('hex')}`
