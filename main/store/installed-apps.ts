import { copyFileSync, existsSync, renameSync } from 'node:fs'
import { readWholeFile, writeWholeFile } from '@quendal/desktop-plumbing/whole-file'
import { type Bounds, type Clock, systemClock } from '@quendal/window-layer/port'
import { appsFileText, noApps, parseAppsFile, type StoredApps } from './apps-file'
import type { InstalledEntry } from './entry'

export interface StoreOptions {
  readonly clock?: Pick<Clock, 'now'>
  /** Hears of a save that failed, so that a full disk stops no caller halfway. Without it the save throws. */
  readonly onNotSaved?: (error: unknown) => void
}

/** The apps installed on this computer and the choices tied to them. Every change is in the file when it returns. */
export class InstalledApps {
  readonly #file: string
  readonly #options: StoreOptions
  readonly #stored: StoredApps = noApps()
  /** How the file was found; "read" from the first save on for an unreadable one, from `firstStart` on for none. */
  #found: 'read' | 'none' | 'unreadable' = 'none'
  /** The person for whom an account switch is held. Never saved. */
  #holding: string | null = null

  constructor(file: string, onUnreadable: (error: unknown) => void, options: StoreOptions = {}) {
    this.#file = file
    this.#options = options
    try {
      const text = readWholeFile(file)
      if (text === null) return
      this.#stored = parseAppsFile(text)
      this.#found = 'read'
    } catch (error) {
      this.#found = 'unreadable'
      onUnreadable(error)
    }
  }

  /** True once in a copy's life: on the start that found no file. */
  firstStart(): boolean {
    if (this.#found !== 'none') return false
    this.#found = 'read'
    this.save()
    return true
  }

  /** In the order they were added. */
  all(): readonly InstalledEntry[] {
    return this.#stored.apps
  }

  get(key: string): InstalledEntry | undefined {
    return this.all().find((entry) => entry.key === key)
  }

  /** The app that a launch opens. */
  last(): InstalledEntry | undefined {
    const { apps, last } = this.#stored
    return apps.find(({ key }) => key === last) ?? apps.find(({ open }) => open === true) ?? apps[0]
  }

  setLast(key: string): void {
    if (this.#stored.last !== key && this.get(key)) this.#change({ last: key })
  }

  /** Merges the given fields into the entry of that key; a field given as `undefined` goes. */
  upsert(entry: InstalledEntry): void {
    if (this.get(entry.key)) {
      this.#update(entry.key, entry)
      return
    }
    if (this.#holding !== null) this.#stored.heldAdded.set(entry.key, this.#holding)
    this.#change({ apps: [...this.all(), entry] })
  }

  remove(key: string): void {
    this.#stored.dockOff.delete(key)
    this.#stored.heldAdded.delete(key)
    this.#change({ apps: this.all().filter((entry) => entry.key !== key) })
  }

  setOpen(key: string, open: boolean): void {
    if (this.get(key)?.open !== open) this.#update(key, { open })
  }

  setBounds(key: string, { x, y, width, height }: Bounds): void {
    this.#update(key, { bounds: { x, y, width, height } })
  }

  dockIcons(): boolean {
    return this.#stored.dockIcons
  }

  setDockIcons(on: boolean): void {
    if (on !== this.dockIcons()) this.#change({ dockIcons: on })
  }

  dockKept(key: string): boolean {
    return !this.#stored.dockOff.has(key)
  }

  setDockKept(key: string, on: boolean): void {
    if (on === this.dockKept(key)) return
    if (on) this.#stored.dockOff.delete(key)
    else this.#stored.dockOff.add(key)
    this.save()
  }

  signedOut(): boolean {
    return this.#stored.signedOut
  }

  setSignedOut(on: boolean): void {
    const ownerUnknown = this.ownerUnknown() && !on
    if (on !== this.signedOut() || ownerUnknown !== this.ownerUnknown()) this.#change({ signedOut: on, ownerUnknown })
  }

  /** Whose the apps are; null before a first sign-in. */
  person(): string | null {
    return this.#stored.person
  }

  setPerson(id: string): void {
    if (id !== this.person() || this.ownerUnknown()) this.#change({ person: id, ownerUnknown: false })
  }

  ownerUnknown(): boolean {
    return this.#stored.ownerUnknown
  }

  markOwnerUnknown(): void {
    if (!this.ownerUnknown() && this.person() === null) this.#change({ ownerUnknown: true })
  }

  /** Apps added from now on are this person's, not the recorded one's. Null releases the hold. */
  holdFor(person: string | null): void {
    this.#holding = person
  }

  /** From each such app's key to the person who added it. */
  addedWhileHeld(): ReadonlyMap<string, string> {
    return new Map(this.#stored.heldAdded)
  }

  /** Ends an account switch. `holds` are the keys of the apps that the new person has. */
  handOver(id: string, holds: Iterable<string>): void {
    const held = new Set(holds)
    const dockOff = new Set([...this.#stored.dockOff].filter((key) => held.has(key)))
    this.#change({ dockOff, heldAdded: new Map(), person: id, ownerUnknown: false })
  }

  save(): void {
    try {
      if (this.#found === 'unreadable') this.#setUnreadableAside()
      writeWholeFile(this.#file, appsFileText(this.#stored))
    } catch (error) {
      if (!this.#options.onNotSaved) throw error
      this.#options.onNotSaved(error)
    }
  }

  #change(values: Partial<StoredApps>): void {
    Object.assign(this.#stored, values)
    this.save()
  }

  #update(key: string, fields: Partial<InstalledEntry>): void {
    if (!this.get(key)) return
    this.#change({ apps: this.all().map((entry) => (entry.key === key ? { ...entry, ...fields } : entry)) })
  }

  /** The unreadable file may be all that still names the person's apps. */
  #setUnreadableAside(): void {
    const aside = `${this.#file}.unreadable-${(this.#options.clock ?? systemClock).now()}`
    try {
      copyFileSync(this.#file, aside)
    } catch {
      // What may not be read cannot be copied either, but it can be moved.
      if (existsSync(this.#file)) renameSync(this.#file, aside)
    }
    this.#found = 'read'
  }
}
