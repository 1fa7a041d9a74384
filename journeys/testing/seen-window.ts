import type { Desktop, ScreenWindow } from '@quendal/testing/desktop'
import type { MenuItem, MenuRow } from '@quendal/window-layer/port'
import type { Copy } from './copy'
import { eventually, found } from './eventually'
import { findControl, focusedControl, readDrawn } from './in-page'
import type { PageSight } from './probe'

export interface Scene {
  readonly desktop: Desktop
  /** The one that runs now. */
  readonly copy: Copy
}

export const itemsOf = (rows: readonly MenuRow[] = []) =>
  rows.filter((row): row is MenuItem => row !== 'separator' && row.visible !== false)

/**
 * The window with a title, as a person meets it: strip, page and chat are all one. It need not be open yet, and
 * stays good through a restart.
 */
export class SeenWindow {
  readonly #scene: Scene
  readonly #title: string
  /** A title may have a remark behind it, in brackets. */
  readonly #titled: RegExp

  constructor(scene: Scene, title: string) {
    this.#scene = scene
    this.#title = title
    this.#titled = new RegExp(`^${RegExp.escape(title)}( \\(.*\\))?$`)
  }

  /** The words of everything drawn that matches; of a field, what it holds. */
  async texts(selector: string): Promise<string[]> {
    return (await this.#inPages(readDrawn, selector, null)).flatMap(({ answer }) => answer)
  }

  async attributes(name: string, selector = `[${name}]`): Promise<string[]> {
    return (await this.#inPages(readDrawn, selector, name)).flatMap(({ answer }) => answer)
  }

  async words(): Promise<string> {
    return (await this.texts('body')).join('\n')
  }

  async shows(words: string | RegExp): Promise<void> {
    await eventually(() => this.words(), this.#title).toMatch(words)
  }

  /** Waits until it shows its app, from the platform, to that person. */
  async showsAppTo({ email }: { readonly email: string }): Promise<void> {
    await eventually(() => this.attributes('data-signed-in-as'), this.#title).toEqual([email])
  }

  /** Waits until keys would go to the control with that name; an empty name is the page itself. */
  async hasKeyboardOn(name: string): Promise<void> {
    const focused = async () => (await this.#inPages(focusedControl)).flatMap(({ answer }) => answer ?? [])
    await eventually(focused, `the keyboard in ${this.#title}`).toEqual([name])
  }

  comeForward(): Promise<ScreenWindow> {
    const { desktop } = this.#scene
    // A window that another has just replaced may still be listed, and cannot be activated.
    return found(`${this.#title} in front`, async () => {
      const onScreen = await desktop.window(this.#titled)
      await desktop.activate(onScreen)
      return onScreen
    })
  }

  /** With the pointer, on the button, link or field with that name. */
  async press(name: string): Promise<void> {
    const onScreen = await this.comeForward()
    const point = await found(`"${name}" in ${this.#title}`, async () => {
      for (const { area, answer } of await this.#inPages(findControl, name)) {
        if (answer) return { x: area.x + answer.x, y: area.y + answer.y }
      }
    })
    await this.#scene.desktop.click(onScreen, point)
  }

  async keys(...keys: readonly string[]): Promise<void> {
    await this.comeForward()
    await this.#scene.desktop.press(...keys)
  }

  /** Types over what the field holds. */
  async fill(name: string, text: string): Promise<void> {
    const { desktop } = this.#scene
    await this.press(name)
    await this.hasKeyboardOn(name)
    await desktop.press('ctrl+a')
    await desktop.type(text)
    await eventually(() => this.texts(':focus')).toEqual([text])
  }

  /** Opens the File menu with the pointer, and walks to the row with the arrows. */
  async chooseInFileMenu(label: string): Promise<void> {
    const { desktop, copy } = this.#scene
    const onScreen = await this.comeForward()
    const steps = await found(`"${label}" in the File menu`, async () => {
      const [file] = itemsOf(await copy.ask('menus', null))
      const at = itemsOf(file?.submenu).findIndex((row) => row.label === label)
      // Messages keep their order: once a page has answered, the window process has that menu too.
      await this.words()
      return at < 0 ? null : at + 1
    })
    await desktop.click(onScreen, { x: 16, y: 12 })
    await desktop.press(...Array<string>(steps).fill('Down'), 'Return')
  }

  async close(): Promise<void> {
    const { desktop } = this.#scene
    const onScreen = await desktop.window(this.#titled)
    await desktop.close(onScreen)
    await eventually(async () => (await desktop.windows()).map(({ id }) => id)).not.toContain(onScreen.id)
  }

  /** Throws while the window is not there, so that its absence is never taken for an empty window. */
  async #inPages<Args extends readonly unknown[], Answer>(run: (...args: Args) => Answer, ...args: Args) {
    const { copy } = this.#scene
    const windows = await copy.ask('windows', null)
    const window = windows.find(({ title }) => this.#titled.test(title))
    if (!window) throw new Error(`no window "${this.#title}" among ${JSON.stringify(windows.map((one) => one.title))}`)
    const expression = `(${run})(...${JSON.stringify(args)})`
    const ask = async ({ id, area }: PageSight) => ({
      area,
      answer: (await copy.ask('evaluate', { page: id, expression })) as Awaited<Answer>,
    })
    return Promise.all(window.pages.map(ask))
  }
}
