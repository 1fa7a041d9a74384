/*
 * Turns JSON text into events about the typed objects in it. The tokenizer hands each token to
 * `#take`, which works on a stack of frames linked by `parent`: an opening bracket adds a frame, a
 * closing one takes it off, has it checked and tells the frame around it. A value joins its
 * container as soon as it begins, so snapshots can show half-read objects, and `Growth` can show
 * them later as they were at the event. Callers push pieces and then call `end`; late schemas may
 * be announced in between.
 */
import { messageOf } from '@quendal/kit/message-of'
import { ownValue } from '@quendal/kit/own-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { KindField, KindSchema } from '../schema/kind-schema'
import { type Projection, projectOntoSchema } from '../schema/projection'
import {
  lacksNestedSchema,
  type NestedSchemas,
  type ObjectCheck,
  validateObjectAgainstFields,
  validateObjectAgainstSchema,
  validateObjectAsKind,
  validateRecordObject,
  validateRecordScalar,
  validateValueAgainstField,
} from '../schema/value-checks'
import type { KindParserEvent } from './events'
import { type Frame, isReplaced, type ListFrame, listField, type ObjectFrame, type Place, typedOwner } from './frames'
import { Growth } from './growth'
import { type JsonToken, StreamingJsonTokenizer } from './tokenizer'

export interface SchemaResolver {
  get(kind: string): KindSchema | null | undefined
  /** Has a missing schema loaded. */
  request?(kind: string): void
}

export interface KindParserOptions {
  /**
   * With a resolver that has `request`, an object of an unknown kind waits for its schema. With a
   * plain record nothing waits, and a kind still without a schema when its object closes makes it
   * plain data.
   */
  readonly schemas: SchemaResolver | Readonly<Record<string, KindSchema>>
  /** The kind that the whole value should have. */
  readonly expectedRootKind?: string | undefined
  readonly onEvent: (event: KindParserEvent) => void
}

export const createKindParser = (options: KindParserOptions): KindParser => new KindParser(options)

/** Each event carries its path, so a text that nests without limit would cost more than it is long. */
const DEEPEST_LEVEL = 1000

/**
 * Takes `at` from each member of the union by itself. A plain `Omit` on the whole union would keep
 * only the fields that all events share.
 */
type EventOf<Event> = Event extends KindParserEvent ? Omit<Event, 'at'> : never

/**
 * Reads the JSON of one value as it arrives, and finds out the kind of each object in it. It never throws: a fault is its
 * last event. An object that doesn't fit its kind is plain data from then on, and the rest goes on.
 */
export class KindParser {
  /**
   * Set when the root closes, before its last events go out. Later pieces are then ignored, but
   * another token in the same piece is a fault.
   */
  isComplete = false
  hasFailed = false
  readonly #onEvent: KindParserOptions['onEvent']
  readonly #resolver: SchemaResolver
  readonly #expectedRootKind: string | undefined
  readonly #tokenizer = new StreamingJsonTokenizer((token) => this.#take(token))
  readonly #growth = new Growth()
  /**
   * Schemas handed to `notifySchemaArrived`. The resolver is asked first, so these count only
   * where it has none.
   */
  readonly #lateSchemas = new Map<string, KindSchema>()
  /** The objects whose schema has been asked for. */
  readonly #waiting = new Map<string, ObjectFrame[]>()
  #checks: NestedSchemas
  /** The innermost object or list that is open. */
  #frame: Frame | undefined

  constructor({ schemas, expectedRootKind, onEvent }: KindParserOptions) {
    this.#onEvent = onEvent
    this.#resolver = isResolver(schemas) ? schemas : { get: (kind) => ownValue(schemas, kind) }
    this.#expectedRootKind = expectedRootKind
    this.#checks = this.#newChecks()
  }

  push(piece: string): void {
    if (this.isComplete || this.hasFailed) return
    this.#guarded(() => this.#tokenizer.push(piece))
  }

  /** No more text will come. */
  end(): void {
    if (this.hasFailed) return
    this.#guarded(() => {
      this.#tokenizer.end()
      this.#growth.end()
      // The keys are copied, since settling deletes them from the map. This comes before the test
      // for completeness, so waiting objects are settled even when the text broke off.
      for (const kind of [...this.#waiting.keys()]) this.#settleWaiting(kind)
      if (!this.isComplete) throw new Error('Stream ended before the root JSON object was complete.')
    })
  }

  /** Settles the objects that wait for this schema; without one, nobody has it. */
  notifySchemaArrived(kind: string, schema?: KindSchema | null): void {
    if (this.hasFailed) return
    // The schema may be left out if the resolver can give it by now. If neither has it, the
    // waiting objects become plain data.
    if (schema) this.#lateSchemas.set(kind, schema)
    // Starts with an empty `known`, so nothing remembered from before the schema came is used
    // again.
    this.#checks = this.#newChecks()
    this.#guarded(() => this.#settleWaiting(kind))
  }

  /**
   * Events are sent from inside the work, so a listener that throws ends the parse just as a fault
   * in the text does.
   */
  #guarded(work: () => void) {
    try {
      work()
    } catch (error) {
      // Set before the event goes out, so a listener that calls `push` or `end` from there finds
      // the parser stopped.
      this.hasFailed = true
      try {
        this.#emit({ type: 'error', reason: messageOf(error) })
      } catch {
        // The listener threw just now, and has been told of that.
      }
    }
  }

  #emit(event: EventOf<KindParserEvent>, at = this.#tokenizer.position) {
    // Not spread, or the snapshots' values would be made here.
    this.#onEvent(Object.assign(event, { at }) as KindParserEvent)
  }

  #newChecks(): NestedSchemas {
    return {
      schemaOf: (kind) => this.#schemaOf(kind),
      requestSchema: (kind) => this.#resolver.request?.(kind),
      known: new WeakMap(),
    }
  }

  #schemaOf(kind: string | undefined): KindSchema | undefined {
    return kind ? (this.#resolver.get(kind) ?? this.#lateSchemas.get(kind)) : undefined
  }

  /**
   * A schema with a `root` counts as none here: its kind is not guessed and gets no snapshots. The
   * checks at the close still use it.
   */
  #objectSchemaOf(kind: string | undefined): KindSchema | undefined {
    const schema = this.#schemaOf(kind)
    return schema?.root ? undefined : schema
  }

  // Tokens

  #take(token: JsonToken) {
    if (this.isComplete) throw new Error('Unexpected token after complete JSON object.')
    const frame = this.#frame
    // Matches both `key` and `keyOrEnd`. In any other state a string goes on as a scalar, and
    // `#place` throws where no value is due.
    if (token.type === 'string' && frame?.form === 'object' && /^key/.test(frame.expects)) {
      this.#takeKey(frame, token.value)
    } else if (token.type !== 'punct') {
      this.#takeScalar(token.value)
    } else if (token.value === '{' || token.value === '[') {
      this.#open(token.value)
    } else if (token.value === '}' || token.value === ']') {
      this.#close(token.value)
    } else if (token.value === ':') {
      if (frame?.expects !== 'colon') throw new Error('Unexpected colon.')
      frame.expects = 'value'
    } else {
      if (frame?.expects !== 'commaOrEnd') throw new Error('Unexpected comma.')
      // After a comma the end is no longer allowed, which is why `{"a":1,}` fails in `#close` with
      // "Expected key".
      frame.expects = frame.form === 'object' ? 'key' : 'value'
    }
  }

  #takeKey(frame: ObjectFrame, key: string) {
    // The object becomes plain data while it still holds the first value. Reading goes on, and the
    // second value then takes its place.
    if (Object.hasOwn(frame.value, key)) this.#degradeOpen(frame, `Duplicate key "${key}".`)
    frame.key = key
    frame.expects = 'colon'
  }

  #takeScalar(value: string | number | boolean | null) {
    const place = this.#place(value, 'scalar')
    if (!place) throw new Error('Root value must be a JSON object.')
    this.#finish(place, value)
  }

  #open(bracket: '{' | '[') {
    const { form, value } =
      bracket === '{' ? ({ form: 'object', value: {} } as const) : ({ form: 'list', value: [] as unknown[] } as const)
    // The empty container is put into its parent now and filled there as the text goes on. In
    // `{"a":[{}]}` the paths are `[]`, `['a']` and `['a', 0]`.
    const place = this.#place(value, form === 'list' ? 'array' : 'object')
    if (!place && form === 'list') throw new Error('Root value must be a JSON object.')
    const path = place ? [...place.parent.path, place.step] : []
    if (path.length >= DEEPEST_LEVEL) throw new Error('Nested too deeply.')

    const field = place && this.#fieldAt(place)
    const isAnyJson = field?.type === 'json' || field?.type === 'json[]'
    const isInJsonRecord = place?.parent.form === 'object' && place.parent.recordValues === 'json'
    const isOpaque = place !== undefined && (place.parent.isOpaque || isAnyJson || isInJsonRecord)
    // Inside free JSON `outer` is handed down unchanged, so a value at any depth reaches the typed
    // part around it in one step.
    const outer = place?.parent.isOpaque ? place.parent.outer : place?.parent
    const base = { path, parent: place?.parent, isOpaque, outer }
    this.#growth.open(value)
    if (form === 'list') {
      const frame: ListFrame = { ...base, form, value, expects: 'valueOrEnd' }
      const holder = listField(frame)
      if (holder) this.#emit({ type: 'array_start', path, field: holder.key })
      this.#frame = frame
      return
    }
    const frame: ObjectFrame = {
      ...base,
      form,
      value,
      expects: 'keyOrEnd',
      isGuessed: false,
      awaitsKind: false,
      awaitsSchema: false,
      isClosed: false,
      isRaw: false,
      early: [],
    }
    this.#frame = frame
    this.#emit({ type: 'object_start', path })
    // In free JSON no kind is guessed or waited for, even if an object carries the kind key.
    if (isOpaque) return
    if (field?.type === 'inline_object') frame.fields = field.fields
    else if (field?.type === 'record') frame.recordValues = field.values
    else this.#guessKind(frame, field)
  }

  #guessKind(frame: ObjectFrame, field: KindField | undefined) {
    const guess = frame.parent ? this.#kindByPlace(frame, field) : this.#expectedRootKind
    // A guess counts only when its schema is at hand. Otherwise the object waits until it names
    // itself.
    if (guess && this.#objectSchemaOf(guess)) {
      frame.kind = guess
      frame.isGuessed = true
      this.#emit({ type: 'kind_identified', kind: guess, path: frame.path, speculative: true })
      this.#snapshot(frame)
    } else {
      frame.awaitsKind = true
      this.#emit({ type: 'pending_kind', path: frame.path })
    }
  }

  #kindByPlace(frame: ObjectFrame, field: KindField | undefined): string | undefined {
    if (field) return field.type === 'object' ? field.kind : undefined
    // Only a list that allows a single kind gives a guess. With `chart` and `table` allowed, the
    // item has to say which it is.
    const itemKinds = this.#itemKindsAt(frame)
    return itemKinds?.length === 1 ? itemKinds[0] : undefined
  }

  #close(bracket: '}' | ']') {
    const frame = this.#frame
    const form = bracket === '}' ? 'object' : 'list'
    if (frame?.form !== form) throw new Error(`Unexpected closing ${form === 'object' ? 'brace' : 'bracket'}.`)
    if (!frame.expects.endsWith('OrEnd')) {
      const what = form === 'object' ? 'Object' : 'Array'
      throw new Error(`${what} closed too early. Expected ${frame.expects}.`)
    }
    // The frame is taken off and its growth closed before anything is told, so the snapshots that
    // follow show this value whole and need no copy of it.
    this.#frame = frame.parent
    this.#growth.close(frame.value)
    if (frame.form === 'object') frame.isClosed = true
    this.isComplete = !frame.parent
    const step = frame.path.at(-1)
    if (frame.parent && step !== undefined) this.#finish({ parent: frame.parent, step }, frame.value, frame)
    else if (frame.form === 'object') this.#finishRoot(frame)
  }

  // Values

  /** Puts a value where it belongs, when it begins. Nothing for the root. */
  #place(value: unknown, placement: 'scalar' | 'object' | 'array'): Place | undefined {
    const parent = this.#frame
    if (!parent) return undefined
    if (parent.form === 'list') {
      if (parent.expects === 'commaOrEnd') {
        throw new Error(`Unexpected value inside array. Expected ${parent.expects}.`)
      }
      parent.expects = 'commaOrEnd'
      this.#growth.add(parent.value, value)
      return { parent, step: parent.value.length - 1 }
    }
    const { key, fields, recordValues } = parent
    if (parent.expects !== 'value') throw new Error(`Unexpected value inside object. Expected ${parent.expects}.`)
    if (key === undefined) throw new Error('Internal parser error: missing object key.')
    const field = fields && ownValue(fields, key)
    // Only members of inline objects and records are checked when they begin; an object with a
    // kind is checked when it closes. A fault makes the parent plain data, and its event shows the
    // parent without this value, which is put in all the same.
    const fault =
      (field && validateValueAgainstField(field, placement, value, key)) ??
      (recordValues && validateRecordScalar(recordValues, value, key))
    if (fault) this.#degradeOpen(parent, fault)
    this.#growth.set(parent.value, key, value)
    parent.expects = 'commaOrEnd'
    return { parent, step: key }
  }

  /** The field that a value fills. */
  #fieldAt({ parent, step }: Place): KindField | undefined {
    if (parent.form === 'list' || typeof step !== 'string') return undefined
    return ownValue(parent.fields ?? this.#schemaOf(parent.kind)?.fields ?? {}, step)
  }

  /** The kinds that may stand at the place of an item. */
  #itemKindsAt(frame: ObjectFrame): readonly string[] | undefined {
    const holder = listField(frame)
    const field = holder && ownValue(this.#schemaOf(holder.owner.kind)?.fields ?? {}, holder.key)
    return field?.type === 'array' ? field.itemKinds : undefined
  }

  /** Called when a value is whole. */
  #finish(place: Place, value: unknown, frame?: Frame) {
    const { parent, step } = place
    if (parent.isOpaque) {
      // Free JSON has no fields to tell of, so the typed object around it gets a new snapshot for
      // each value. A list of 10,000 numbers in a `json` field makes 10,000 of them, which is why
      // their contents are made only on demand.
      this.#snapshot(typedOwner(parent.outer))
    } else if (frame?.isOpaque) {
      this.#finishField(place, value)
    } else if (parent.form === 'object' && step === KIND_KEY) {
      if (typeof value === 'string') this.#takeKind(parent, value)
    } else if (frame?.form !== 'object' || this.#finishObject(frame)) {
      this.#finishField(place, value)
    }
  }

  /** Whether the field that holds the object is told of it. */
  #finishObject(frame: ObjectFrame): boolean {
    const { fields, recordValues, path, value } = frame
    if (!fields && !recordValues) {
      this.#closeTyped(frame)
      // The field is told of an object with a kind even if that has become plain data. Only a
      // faulty inline object or record holds its field back.
      return true
    }
    const check = fields && validateObjectAgainstFields(value, fields, this.#checks)
    const error = check ? check.error : recordValues && validateRecordObject(value, recordValues)
    if (error) {
      this.#degrade(frame, error)
      return false
    }
    const kind = check ? 'inline_object' : 'record'
    frame.fields = undefined
    if (check) this.#tellNotices(frame, kind, check)
    this.#emit({ type: 'object_complete', kind, path, value })
    return true
  }

  #finishField({ parent, step }: Place, value: unknown) {
    // An item of a list makes no field event. The field is told once, when the whole list has
    // closed.
    if (parent.form === 'list' || typeof step !== 'string' || step === KIND_KEY) return
    if (parent.kind) {
      if (this.#takesField(parent, step)) this.#tellField(parent, step, value)
    } else {
      // Without a kind the field can't be told yet. It is kept with its position, so that
      // `#takeKind` can tell it later as of the moment when it was read.
      parent.early.push({ key: step, value, at: this.#tokenizer.position })
      this.#snapshot(typedOwner(parent))
    }
  }

  #tellField(owner: ObjectFrame, key: string, value: unknown) {
    this.#emit({ type: 'field', kind: owner.kind ?? '', path: [...owner.path, key], key, value })
    this.#snapshot(owner)
  }

  #takesField({ fields, recordValues, kind }: ObjectFrame, key: string): boolean {
    const schema = this.#schemaOf(kind)
    // Without a schema there is nothing to hold the key against, so the field is told.
    return !schema || recordValues !== undefined || Object.hasOwn(fields ?? schema.fields, key)
  }

  // Kinds

  #takeKind(frame: ObjectFrame, kind: string) {
    if (frame.isRaw) return
    if (frame.isGuessed) {
      this.#replaceGuess(frame, kind)
      return
    }
    const { path } = frame
    frame.kind = kind
    this.#emit({ type: 'kind_identified', kind, path })
    if (frame.awaitsKind) this.#emit({ type: 'kind_wait_end', path, outcome: 'identified', kind })
    frame.awaitsKind = false
    if (!this.#schemaOf(kind) && this.#resolver.request) {
      // The frame is entered in `#waiting` before the request, so a resolver that answers at once
      // through `notifySchemaArrived` finds it there.
      frame.awaitsSchema = true
      const waiting = this.#waiting.get(kind)
      if (waiting) waiting.push(frame)
      else this.#waiting.set(kind, [frame])
      this.#emit({ type: 'pending_schema', kind, path })
      this.#resolver.request(kind)
      return
    }
    // Taken out as they are told, so none is told twice. In an object without a guess whose
    // `title` comes before its kind, `kind_identified` goes first and `title` follows with its
    // earlier `at`.
    const early = frame.early.splice(0)
    for (const { key, value, at } of early) {
      if (this.#takesField(frame, key)) this.#emit({ type: 'field', kind, path: [...path, key], key, value }, at)
    }
    if (early.length > 0) this.#snapshot(frame)
    this.#snapshot(frame)
  }

  #replaceGuess(frame: ObjectFrame, kind: string) {
    const guess = frame.kind
    frame.isGuessed = false
    // A root expected to be a `chart` may turn out to be a `table` if that has a schema. A field
    // of the kind `chart` leaves no such choice, and its object becomes plain data.
    const isAllowed = !frame.parent || this.#itemKindsAt(frame)?.includes(kind)
    if (kind === guess) {
      this.#snapshot(frame)
    } else if (isAllowed && this.#schemaOf(kind)) {
      frame.kind = kind
      this.#emit({ type: 'kind_identified', kind, path: frame.path })
      this.#snapshot(frame)
    } else {
      // Without a kind, `typedOwner` passes over this object, so later changes in it appear in
      // snapshots of the typed one around it.
      frame.kind = undefined
      this.#degrade(frame, `Speculated kind "${guess}" contradicted by __kind "${kind}".`)
    }
  }

  #snapshot(frame: ObjectFrame | undefined, complete = false) {
    const schema = this.#objectSchemaOf(frame?.kind)
    if (!frame?.kind || !schema || frame.isRaw) return
    const { kind, path } = frame
    // Only the moment is noted here. The projection is made when `value` or `residue` is first
    // read, once for both, and shows the object as of this moment even if it has grown since.
    const time = this.#growth.now
    let projection: Projection | undefined
    const project = () => {
      projection ??= projectOntoSchema({ ...schema, kind }, this.#growth.at(frame.value, time) as ObjectFrame['value'])
      return projection
    }
    this.#emit({
      type: 'block_snapshot',
      kind,
      path,
      complete,
      get value() {
        return project().value
      },
      get residue() {
        return project().residue
      },
    })
  }

  #closeTyped(frame: ObjectFrame) {
    // An object that waits for its schema closes without a verdict. `#settleWaiting` checks it
    // later, as it finds `isClosed` set.
    if (frame.isRaw || frame.awaitsSchema) return
    if (typeof ownValue(frame.value, KIND_KEY) === 'string') {
      this.#finishTyped(frame)
    } else if (frame.isGuessed && frame.kind) {
      this.#finishGuessed(frame, frame.kind)
    } else {
      const step = frame.path.at(-1)
      const field = frame.parent && step !== undefined ? this.#fieldAt({ parent: frame.parent, step }) : undefined
      // If the field wants a kind that has no schema, nobody can tell whether the object fits. The
      // schema is requested, but this object doesn't wait for it and is plain data at once, as
      // `unverified`.
      const missing = field?.type === 'object' && !this.#schemaOf(field.kind) ? field.kind : undefined
      if (missing) this.#resolver.request?.(missing)
      this.#degrade(frame, `Object is missing "${KIND_KEY}".`, missing, missing ? 'unverified' : 'invalid')
    }
  }

  #finishTyped(frame: ObjectFrame) {
    const kind = ownValue(frame.value, KIND_KEY)
    if (typeof kind !== 'string') return this.#degrade(frame, `Object is missing "${KIND_KEY}".`)
    const schema = this.#schemaOf(kind)
    if (!schema) return this.#degradeWithoutSchema(frame, kind)
    const itemKinds = this.#itemKindsAt(frame)
    const holder = listField(frame)
    // An item that wasn't guessed is held against the list only here. Where `chart` and `table`
    // are allowed, a `note` becomes plain data even if it fits its own schema.
    if (itemKinds && holder && !itemKinds.includes(kind)) {
      const reason = `Kind "${kind}" is not allowed in "${holder.key}" on "${holder.owner.kind}" (expected one of: ${itemKinds.join(', ')}).`
      return this.#degrade(frame, reason, kind)
    }
    const check = validateObjectAgainstSchema(frame.value, schema, this.#checks)
    return this.#finishChecked(frame, kind, check)
  }

  #finishGuessed(frame: ObjectFrame, kind: string) {
    const schema = this.#schemaOf(kind)
    if (!schema) return this.#degradeWithoutSchema(frame, kind)
    // The object never named itself, so the guess needs some support. `{}`, or an object with
    // foreign keys only, is plain data before any check of its fields.
    if (!Object.keys(frame.value).some((key) => Object.hasOwn(schema.fields, key))) {
      return this.#degrade(frame, `Object carries none of "${kind}"'s fields.`, kind)
    }
    return this.#finishChecked(frame, kind, validateObjectAsKind(frame.value, kind, schema, this.#checks))
  }

  #finishChecked(frame: ObjectFrame, kind: string, check: ObjectCheck) {
    if (check.error) {
      // If the check failed because a schema further in is missing, the object isn't known to be
      // wrong.
      this.#degrade(frame, check.error, kind, lacksNestedSchema(check.error) ? 'unverified' : 'invalid')
      return
    }
    frame.kind = kind
    // Notices go first, then the snapshot marked complete, and `object_complete` last.
    this.#tellNotices(frame, kind, check)
    this.#snapshot(frame, true)
    this.#emit({ type: 'object_complete', kind, path: frame.path, value: frame.value })
  }

  #tellNotices({ path }: ObjectFrame, kind: string, { optionalMissing, extraFields }: ObjectCheck) {
    for (const field of optionalMissing) this.#emit({ type: 'optional_field_missing', kind, path, field })
    for (const field of extraFields) this.#emit({ type: 'extra_field', kind, path, field })
  }

  // Plain data

  /** For a fault inside an object that is still being read. */
  #degradeOpen(frame: ObjectFrame, reason: string) {
    const named = ownValue(frame.value, KIND_KEY)
    const kind = frame.kind ?? (typeof named === 'string' ? named : undefined)
    if (!frame.isRaw) frame.isGuessed = false
    this.#degrade(frame, reason, kind)
  }

  #degradeWithoutSchema(frame: ObjectFrame, kind: string) {
    this.#degrade(frame, `No block schema registered for "${kind}".`, kind, 'unverified')
  }

  #degrade(frame: ObjectFrame, reason: string, kind?: string, cause: 'invalid' | 'unverified' = 'invalid') {
    // An object becomes plain data at most once, so the first reason stands and later faults in it
    // send no event.
    if (frame.isRaw) return
    frame.isRaw = true
    const { path } = frame
    // Ends the wait that `pending_kind` began, before `raw_object` tells what became of the
    // object.
    if (frame.awaitsKind) this.#emit({ type: 'kind_wait_end', path, outcome: 'raw_fallback', reason })
    frame.awaitsKind = false
    const growth = this.#growth
    const time = growth.now
    this.#emit({
      type: 'raw_object',
      path,
      reason,
      ...(kind && { kind }),
      cause,
      get value() {
        return growth.at(frame.value, time)
      },
    })
  }

  #settleWaiting(kind: string) {
    const frames = this.#waiting.get(kind) ?? []
    this.#waiting.delete(kind)
    const hasSchema = this.#schemaOf(kind) !== undefined
    for (const frame of frames) {
      frame.awaitsSchema = false
      // If a repeated key has put another value in its place, the path no longer leads to this
      // object, so nothing more is told of it.
      if (frame.isRaw || isReplaced(frame)) continue
      if (!hasSchema) this.#degradeWithoutSchema(frame, kind)
      else if (frame.isClosed) this.#finishTyped(frame)
      else this.#snapshot(frame)
    }
  }

  #finishRoot(root: ObjectFrame) {
    // A root that waits for its schema is not settled by this, so its `object_complete` or
    // `raw_object` can come after `complete`.
    this.#closeTyped(root)
    const named = ownValue(root.value, KIND_KEY)
    const ownKind = typeof named === 'string' ? named : ''
    // A root held as plain data keeps the name it gave itself, or an empty one if it gave none.
    this.#emit({ type: 'complete', kind: root.isRaw ? ownKind : (root.kind ?? ownKind), value: root.value })
  }
}

/**
 * A record of schemas may have a kind called `get`, so the member must also be a function.
 */
function isResolver(schemas: KindParserOptions['schemas']): schemas is SchemaResolver {
  return 'get' in schemas && typeof schemas.get === 'function'
}
