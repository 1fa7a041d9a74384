import Gdk from 'gi://Gdk?version=3.0'
import type WebKit2 from 'gi://WebKit2?version=4.1'
import type { Bounds } from '../../port/geometry'
import { type HandlersOf, LOAD_ERRORS, type PageMaking, type ProfilePlace, type ToHost } from '../../wire'
import { WORLD } from '../../wire/in-page'
import { whenIdle } from '../gjs'
import type { Profiles } from '../profiles'
import { forLive, type HostWorld } from '../world'
import { edit } from './editing'
import { EnginePage, type ProcessSource } from './page'
import { callInWorld, evaluate } from './scripts'
import { startProcessOf } from './web-view'

/** A page that was asked for. Its web view is made when it is first needed. */
interface PageSlot {
  making: PageMaking
  engine?: EnginePage
  bounds: Bounds
  background?: string
  /** Told when the web view has been made. */
  made?: (view: WebKit2.WebView) => unknown
}

export class Pages {
  readonly #slots = new Map<number, PageSlot>()
  readonly #world: HostWorld
  readonly #profiles: Profiles
  #readerRuns = false

  constructor(world: HostWorld, profiles: Profiles) {
    this.#world = world
    this.#profiles = profiles
  }

  slot(page: number): PageSlot | undefined {
    return this.#slots.get(page)
  }

  slotOf(view: unknown): PageSlot | undefined {
    return [...this.#slots.values()].find(({ engine }) => engine !== undefined && engine.view === view)
  }

  idOf(view: unknown): number | null {
    return this.slotOf(view)?.making.page ?? null
  }

  engineOf(slot: PageSlot): EnginePage {
    if (slot.engine) return slot.engine
    const engine = new EnginePage(slot.making, this.#processFor(slot.making), this.#world)
    slot.engine = engine
    engine.view.set_zoom_level(slot.making.zoom)
    if (this.#readerRuns) engine.helpReader(true)
    if (slot.background !== undefined) this.setBackground(slot, slot.background)
    slot.made?.(engine.view)
    this.place(slot, slot.bounds)
    return engine
  }

  place(slot: PageSlot, bounds: Bounds): void {
    slot.bounds = bounds
    const view = slot.engine?.view
    if (!view || slot.making.kind === 'unseen') return
    // GTK lays out nothing in a hidden window, and the page would begin without a size.
    if (!view.get_mapped()) view.size_allocate(new Gdk.Rectangle(bounds))
    view.queue_resize()
  }

  setBackground(slot: PageSlot, color: string): void {
    slot.background = color
    slot.engine?.setBackground(color)
  }

  /** Tells every page, open or still to come, whether a screen reader runs. */
  helpReader(running: boolean): void {
    this.#readerRuns = running
    for (const { engine } of this.#slots.values()) engine?.helpReader(running)
  }

  closeAll(): void {
    for (const slot of this.#slots.values()) this.#close(slot)
  }

  handlers(): HandlersOf<ToHost, 'page'> {
    const onSlot = forLive('page', this.#slots)
    return {
      'page.create': (making) => this.#create(making),
      'page.close': onSlot((slot) => this.#close(slot)),
      'page.begin-anew': onSlot((slot, { profile }) => this.#beginAnew(slot, profile)),
      'page.background': onSlot((slot, { color }) => this.setBackground(slot, color)),
      'page.place': onSlot((slot, { bounds }) => this.place(slot, bounds)),
      'page.load': onSlot((slot, { load, address }) => this.#load(slot, load, address)),
      'page.show-error': onSlot(({ engine }, { address, markup }) => engine?.loads.showError(address, markup)),
      'page.stop': onSlot(({ engine }) => engine?.loads.stop()),
      'page.reload': onSlot(({ engine }, { pastCache }) => engine?.loads.reload(pastCache)),
      'page.deliver': onSlot(({ engine }, { message }) => engine && void callInWorld(engine.view, 'deliver', message)),
      'page.focus': onSlot(({ engine }) => engine?.view.grab_focus()),
      'page.edit': onSlot((slot, { command, keyUnused }) => void edit(slot, command, keyUnused)),
      'page.zoom': onSlot((slot, { factor }) => {
        slot.making = { ...slot.making, zoom: factor }
        slot.engine?.view.set_zoom_level(factor)
      }),
      'page.developer-tools': onSlot(({ engine }) => {
        const inspector = engine?.view.get_inspector()
        if (inspector?.get_web_view()) inspector.close()
        else inspector?.show()
      }),
      'page.take-press': ({ page }) => this.#slots.get(page)?.engine?.takePress() ?? false,
      'page.follow': onSlot(
        ({ engine }, { address, byFrame }) => engine && void callInWorld(engine.view, 'follow', address, byFrame),
      ),
      'page.may-close': ({ page, mayLose }) => this.#slots.get(page)?.engine?.mayClose(mayLose) ?? true,
      'page.evaluate': ({ page, expression, apart }) => {
        const slot = this.#slots.get(page)
        if (!slot) throw new Error('the page is gone')
        return evaluate(this.engineOf(slot).view, expression, apart ? WORLD : null)
      },
    }
  }

  #create(making: PageMaking): void {
    const slot: PageSlot = { making, bounds: { x: 0, y: 0, width: 0, height: 0 } }
    this.#slots.set(making.page, slot)
    // Plain pages are the application's own, and load when their time has come.
    if (making.kind === 'own' || making.plain) return
    // Its address may be a request away, and its process can start meanwhile.
    whenIdle(() => {
      if (!this.#slots.has(making.page) || slot.engine?.view.get_uri()) return
      startProcessOf(this.engineOf(slot).view)
    })
  }

  #load(slot: PageSlot, load: number, address: string): void {
    try {
      this.engineOf(slot).loads.load(load, address)
    } catch (error) {
      // No view could be made: its bridge script is missing, or its profile's folder cannot be written.
      this.#world.desktop.tell('page.load-failed', {
        page: slot.making.page,
        load,
        address,
        code: LOAD_ERRORS.ERR_FAILED,
      })
      throw error
    }
  }

  /** In another view, as one never forgets its history, and writes to the profile that it was made in. */
  #beginAnew(slot: PageSlot, profile: ProfilePlace): void {
    const former = slot.engine
    slot.making = { ...slot.making, profile }
    slot.engine = undefined
    if (!former) return
    const hadKeyboard = former.view.is_focus
    former.close()
    const { view } = this.engineOf(slot)
    if (hadKeyboard) view.grab_focus()
  }

  #close(slot: PageSlot): void {
    this.#slots.delete(slot.making.page)
    slot.engine?.close()
    slot.engine = undefined
  }

  #processFor({ profile, processGroup }: PageMaking): ProcessSource {
    const sharesProcess = ({ making, engine }: PageSlot) =>
      engine && making.processGroup === processGroup && making.profile.name === profile.name
    const sibling = processGroup === undefined ? undefined : [...this.#slots.values()].find(sharesProcess)?.engine
    const related = sibling?.view ?? this.#profiles.spareViews.take(profile.name)
    return related ? { related_view: related } : { web_context: this.#profiles.contextOf(profile) }
  }
}
