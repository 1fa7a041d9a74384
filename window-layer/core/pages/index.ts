import type { Clock, Page, PagePreferences } from '../../port'
import { type FromHost, type HandlersOf, type Host, type PageMaking, toPortAddress } from '../../wire'
import type { CoreChannels } from '../channels'
import type { CoreProfile } from '../profiles/profile'
import { CorePage } from './page'
import { Patience } from './patience'
import type { Zoom } from './zoom'

/** The live pages, by id. */
export class Pages {
  readonly #live = new Map<number, CorePage>()
  readonly #host: Host
  readonly #profile: (name?: string) => CoreProfile
  readonly #clock: Clock
  readonly #zoom: Zoom
  #lastId = 0

  constructor(host: Host, profile: (name?: string) => CoreProfile, clock: Clock, zoom: Zoom) {
    this.#host = host
    this.#profile = profile
    this.#clock = clock
    this.#zoom = zoom
  }

  create(kind: PageMaking['kind'], asked: PagePreferences): CorePage {
    const { profile, scripts = true, respondsWithinMs, ...preferences } = asked
    const id = ++this.#lastId
    const page = new CorePage(id, {
      profile: this.#profile(profile),
      isPlain: asked.plain === true,
      host: this.#host,
      patience: new Patience(this.#clock, respondsWithinMs),
      forget: () => this.#live.delete(id),
    })
    this.#live.set(id, page)
    const zoom = this.#zoom.factorOf(page.profile.name)
    this.#host.tell('page.create', { ...preferences, page: id, profile: page.profile.open(), kind, scripts, zoom })
    return page
  }

  /** Enlarges the page by so many steps, and all others of its profile; null gives them their own size back. */
  zoom({ profile }: CorePage, by: number | null): void {
    this.#zoom.change(profile.name, by)
    const factor = this.#zoom.factorOf(profile.name)
    for (const page of this.all()) {
      if (page.profile === profile) this.#host.tell('page.zoom', { page: page.id, factor })
    }
  }

  get(id: number | null): CorePage | undefined {
    return id === null ? undefined : this.#live.get(id)
  }

  all(): readonly CorePage[] {
    return [...this.#live.values()]
  }

  /** Asked when a person closes them. The application itself closes pages without a word. */
  async mayClose(pages: readonly Page[] = this.all(), mayLose?: boolean): Promise<boolean> {
    const answers = await Promise.all(pages.map(({ id }) => this.get(id)?.mayClose(mayLose) ?? true))
    return answers.every(Boolean)
  }

  handlers(channels: CoreChannels): HandlersOf<FromHost, 'page'> {
    return {
      'page.navigation': (question) => this.get(question.page)?.judge(question) ?? { allowed: false },
      'page.load-started': ({ page, load, sendsForm = false }) => this.get(page)?.loadStarted(load, sendsForm),
      'page.navigated': ({ page, address, answersForm = false }) => this.get(page)?.navigated(address, answersForm),
      'page.document-ready': ({ page }) => this.get(page)?.emit('document-ready'),
      'page.loaded': ({ page, load, sameDocument = false }) => this.get(page)?.loaded(load, sameDocument),
      'page.load-failed': ({ page, load, code, address }) => this.get(page)?.loadFailed(load, code, address),
      'page.frame-failed': ({ page, code, address }) => this.get(page)?.frameFailed(code, address),
      'page.address-changed': ({ page, address }) => this.get(page)?.addressChanged(address),
      'page.new-window': ({ page, address, atPress }) =>
        this.get(page)?.emit('new-window', toPortAddress(address), atPress),
      'page.input': ({ page, kind }) => this.get(page)?.emit('input', kind),
      'page.focus': ({ page, focused }) => this.get(page)?.focusChanged(focused),
      'page.process-ended': ({ page, end }) => this.get(page)?.processEnded(end),
      'page.unresponsive': ({ page }) => this.get(page)?.emit('unresponsive'),
      'page.close-asked': ({ page }) => this.get(page)?.closeByItself(),
      'page.message': ({ page, message }) => {
        const sender = this.get(page)
        return sender && channels.receive(sender, message)
      },
    }
  }
}
