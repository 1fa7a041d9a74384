import { rmSync } from 'node:fs'
import type { DemoPerson } from '@quendal/local-platform/demo'
import type { Desktop } from '@quendal/testing/desktop'
import { eventually } from './eventually'

const TOOLBAR = 60
/** An empty page has one colour, and any text has more shades than this. */
const SHADES_OF_TEXT = 32

/** The person's browser. It is another program, so it is known only by its titles and driven only by keys. */
export class Browser {
  readonly folder: string
  readonly #desktop: Desktop

  constructor(desktop: Desktop, folder: string) {
    this.#desktop = desktop
    this.folder = folder
  }

  async on(title: string, ...keys: readonly string[]): Promise<void> {
    await this.#reach(title)
    await this.#desktop.press(...keys)
  }

  async signIn(title: string, { email, password }: DemoPerson): Promise<void> {
    await this.#reach(title)
    await this.#desktop.type(`${email}\t${password}`)
    await this.#desktop.press('Return')
  }

  /** Deletes its profile too, so that nobody is signed in when it next starts. */
  async closeAndForget(): Promise<void> {
    const desktop = this.#desktop
    for (const window of await desktop.windows()) if (window.title.endsWith('Browser')) await desktop.close(window)
    await eventually(() => desktop.inhabitants().filter(({ command }) => command.includes(this.folder))).toEqual([])
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 })
  }

  /** A page has its title before its fields have the keyboard, but it has both once it is drawn. */
  async #reach(title: string): Promise<void> {
    const desktop = this.#desktop
    const window = await desktop.window(`${title} – Browser`)
    await desktop.activate(window)
    await eventually(async () => {
      const picture = await desktop.screenshot(window)
      const page = picture.crop({ x: 0, y: TOOLBAR, width: picture.width, height: picture.height - TOOLBAR })
      return new Set(page.pixels()).size
    }, `the page "${title}"`).toBeGreaterThan(SHADES_OF_TEXT)
  }
}
