/*
 * Stores what a page knows of kinds: their definitions, their views and the facts found out by
 * reading. Definitions are held twice, once as registered with the page and once as currently in
 * force, where later reads may be merged in. When the person changes, the second set is rebuilt
 * from the first and the facts shrink to the views. Changes are announced through version
 * counters, which subscribers follow for one kind or for all. Getters look facts up without
 * creating them, while setters create an entry on first use.
 */
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { jsonOf } from '@quendal/kit/unknown-value'
import { parseBlockMenuOptions } from '@quendal/rich-content/contexts/block-menu-options'
import type { ComponentType } from 'react'
import { expandDiscriminatorAliases } from '../aliases'
import { KindVersions } from '../components/kind-versions'
import { isTableKindSlug } from '../kind-slugs'
import type { KindSchema } from '../schema'
import type { KindDefinition } from './kind-definition'

export type KindView = ComponentType<{ value: unknown; kind: string }>
type Mode = 'override' | 'ifAbsent'
export type Presentation = ReturnType<typeof parseBlockMenuOptions> | null

/** What has been found out about a kind besides its definition. */
export interface KindFacts {
  /**
   * Comes from registration and not from a read, so it is the one fact that outlasts a change of
   * person.
   */
  view?: KindView
  outcome?: 'absent' | 'failed'
  /** When the tables last said that they have no schema. */
  missedAt?: number
  isInFlight: boolean
  failures: number
  /**
   * Set while a retry is planned. Whoever drops the facts has to call it first, or the retry's
   * timer keeps running.
   */
  cancelRetry?: () => void
  /** The tables have a definition. */
  isAnswered: boolean
  emitted?: unknown
  label?: string
  loadingComponent?: string
  presentation?: Presentation
  isPresentationAsked: boolean
  tableReadAt?: number
  /** The table has changed since its newest read began. */
  isTableOutdated?: boolean
  tableFacts?: unknown
}

/** What a page knows of kinds, wherever it has it from. */
export class KnownKinds {
  /**
   * Stands before the public getters below, which take their functions from it while the fields
   * are being set up.
   */
  protected readonly versions = new KindVersions()
  protected facts = new Map<string, KindFacts>()
  /**
   * The definitions in force. Each is merged from whatever was registered or applied for the kind
   * so far.
   */
  readonly #definitions = new Map<string, KindDefinition>()
  /**
   * Holds just what came through registerDefinitions, so it can restore the definitions in force
   * after a change of person.
   */
  readonly #compiled = new Map<string, KindDefinition>()
  #compiledStamp = 0
  #drawsEveryKnownKind = false

  constructor() {
    onPersonChange(() => this.forgetPerson())
  }

  readonly getVersion = this.versions.version
  readonly getKindVersion = this.versions.ofKind
  readonly subscribeVersion = this.versions.subscribe
  readonly subscribeKind = this.versions.subscribeKind

  /**
   * Gives the kind's facts, and creates empty ones if there are none. The same object is handed
   * out until the person changes, so identity shows whether facts are still current.
   */
  protected of(kind: string): KindFacts {
    const known = this.facts.get(kind)
    if (known) return known
    const created: KindFacts = { isInFlight: false, failures: 0, isAnswered: false, isPresentationAsked: false }
    this.facts.set(kind, created)
    return created
  }

  /** Another person may see other kinds. What came with the page stays. */
  protected forgetPerson(): void {
    // Planned retries are stopped before their facts are dropped, since nothing could reach their
    // cancel functions afterwards.
    for (const { cancelRetry } of this.facts.values()) cancelRetry?.()
    // New objects are built even for kinds that keep their view. A read still under way for the
    // previous person then holds an object that no longer matches.
    this.facts = new Map(
      [...this.facts].flatMap(([kind, { view }]) =>
        view ? [[kind, { view, isInFlight: false, failures: 0, isAnswered: false, isPresentationAsked: false }]] : [],
      ),
    )
    this.#definitions.clear()
    for (const [kind, definition] of this.#compiled) this.#definitions.set(kind, definition)
    this.versions.bumpAll()
  }

  /**
   * Keeps the definitions for later restoring and also puts them in force. The stamp goes up once
   * for a call that changed something, however many definitions it brought.
   */
  registerDefinitions(definitions: readonly KindDefinition[], mode: Mode = 'override'): void {
    let isChanged = false
    for (const definition of expandDiscriminatorAliases(definitions)) {
      const { kind } = definition
      // Has to be decided before applyDefinitions runs, because that call fills the map which is
      // asked here.
      if (mode === 'ifAbsent' && (this.#compiled.has(kind) || this.#definitions.has(kind))) continue
      this.#compiled.set(kind, { ...this.#compiled.get(kind), ...definition })
      isChanged = true
    }
    if (isChanged) this.#compiledStamp += 1
    this.applyDefinitions(definitions, mode)
  }

  listCompiledDefinitions = (): KindDefinition[] => [...this.#compiled.values()]
  getCompiledStamp = (): number => this.#compiledStamp

  /**
   * Puts definitions in force without keeping them as registered, so what comes this way alone is
   * gone after a change of person.
   */
  applyDefinitions(definitions: readonly KindDefinition[], mode: Mode = 'override'): void {
    const changed: string[] = []
    for (const definition of expandDiscriminatorAliases(definitions)) {
      const { kind } = definition
      const known = this.#definitions.get(kind)
      if (known && mode === 'ifAbsent') continue
      // Merges field by field: a kind with a schema that is now given a legacyBlockType has both
      // afterwards. A field that is present but null or undefined does replace the older value.
      this.#definitions.set(kind, { ...known, ...definition })
      // A schema has turned up, so an earlier "absent" or "failed" no longer holds.
      if (definition.schema) this.of(kind).outcome = undefined
      changed.push(kind)
    }
    this.versions.bump(changed)
  }

  upsertDefinition = (definition: KindDefinition): void => this.applyDefinitions([definition])

  registerViews(views: Readonly<Record<string, KindView>>, mode: Mode = 'override'): void {
    // In the "ifAbsent" mode a kind that has a view keeps it, and its version isn't raised.
    const set = Object.entries(views).filter(([kind]) => mode === 'override' || !this.getView(kind))
    for (const [kind, view] of set) this.of(kind).view = view
    this.versions.bump(set.map(([kind]) => kind))
  }

  getView = (kind: string): KindView | undefined => this.facts.get(kind)?.view
  listViewKinds = (): string[] => [...this.facts].flatMap(([kind, { view }]) => (view ? [kind] : []))
  getDefinition = (kind: string): KindDefinition | undefined => this.#definitions.get(kind)
  /**
   * A null schema, which marks a kind whose values can't be read, comes out as undefined just like
   * an unknown kind.
   */
  getSchema = (kind: string): KindSchema | undefined => this.#definitions.get(kind)?.schema ?? undefined
  listDefinitions = (): KindDefinition[] => [...this.#definitions.values()]

  snapshotSchemas(): Record<string, KindSchema> {
    return Object.fromEntries(this.listDefinitions().flatMap(({ kind, schema }) => (schema ? [[kind, schema]] : [])))
  }

  getEmittedJsonSchema = (kind: string): unknown => this.facts.get(kind)?.emitted
  getKindLabel = (kind: string): string | null => this.facts.get(kind)?.label ?? null
  getTableFacts = (kind: string): unknown => this.facts.get(kind)?.tableFacts
  /**
   * The definition's own choice wins over the one found by reading. An empty string counts as no
   * choice and falls through.
   */
  getDeclaredLoadingComponent = (kind: string): string | null =>
    this.getDefinition(kind)?.loadingComponent || this.facts.get(kind)?.loadingComponent || null

  /**
   * Empty values are ignored, so a read that lacks a field never erases what was known. An
   * unchanged value raises no version, which spares subscribers a needless update.
   */
  #set(kind: string, name: 'emitted' | 'label' | 'loadingComponent', value: unknown): void {
    const facts = this.of(kind)
    if (value === null || value === undefined || value === '' || facts[name] === value) return
    Object.assign(facts, { [name]: value })
    this.versions.bump([kind])
  }

  setEmittedJsonSchema = (kind: string, schema: unknown): void => this.#set(kind, 'emitted', schema)
  /**
   * A label made of spaces is trimmed to an empty string and therefore ignored.
   */
  setKindLabel = (kind: string, label: string | null): void => this.#set(kind, 'label', label?.trim())
  setDeclaredLoadingComponent = (kind: string, key: string | null): void => this.#set(kind, 'loadingComponent', key)

  /**
   * Unlike the setters above, a value that can't be parsed clears the earlier presentation. The
   * two are compared as JSON, so a newly built object with the same content raises no version.
   */
  setDeclaredPresentation(kind: string, value: unknown): void {
    const facts = this.of(kind)
    const [before, next] = [facts.presentation ?? null, parseBlockMenuOptions(value) ?? null]
    facts.presentation = next
    if (jsonOf(before) !== jsonOf(next)) this.versions.bump([kind])
  }

  /**
   * Kinds of tables always answer false here, even when they are loaded and can be drawn.
   */
  isKnownKind(kind: string): boolean {
    if (isTableKindSlug(kind)) return false
    const { view, isAnswered, emitted } = this.facts.get(kind) ?? {}
    return this.#definitions.has(kind) || Boolean(view) || isAnswered === true || emitted !== undefined
  }

  /**
   * A view is enough for any kind. Without one, a table's kind needs a definition, while another
   * kind must be known and the switch for drawing known kinds must be on.
   */
  isRenderableKind(kind: string): boolean {
    if (this.getView(kind)) return true
    return isTableKindSlug(kind) ? this.#definitions.has(kind) : this.#drawsEveryKnownKind && this.isKnownKind(kind)
  }

  setDrawsEveryKnownKind(draws: boolean): void {
    if (draws === this.#drawsEveryKnownKind) return
    this.#drawsEveryKnownKind = draws
    const answered = [...this.facts].flatMap(([kind, { isAnswered }]) => (isAnswered ? [kind] : []))
    // Turning the switch changes the answer of isRenderableKind for kinds without a view, so their
    // subscribers have to ask again.
    this.versions.bump([...this.#definitions.keys(), ...answered])
  }
}
