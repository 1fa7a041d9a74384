/*
 * Decides for each value whether it goes along with a message, how many characters may stand
 * inline, and who had the say. A row is first measured and given its usual limit and the person's
 * saved rule; then inclusion and limit are decided separately from the layers, and the delivery
 * follows from both. The resolved rows are the common source for what is written into the request
 * and for the list of keys held back. They are also what the receipt is compared with later.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../../turn/state'
import {
  DEFAULT_INLINE_CAP,
  DEFAULT_INLINE_MAX_CHARS,
  DEFAULT_SURFACE_KEY,
  SERVER_AUTHORITATIVE_KEYS,
} from './constants'
import { lookupSavedRuleFor, readSavedRule, type SavedRule, type SavedRules } from './saved-rules'
import { contextValueWire } from './value-wire'
import { contextValueChars, isLazySource, isServerResolved, serverDefaultMax, splitContextValue } from './values'

/** Who decided: a default, the agent, the page, or the person. */
export type Decider = 'default' | 'agent' | 'page' | 'you'

/**
 * `kill_switch` counts only while `declared` isn't true.
 */
interface AgentLayer {
  readonly declared?: boolean
  readonly kill_switch?: boolean
  readonly max_inline_chars?: number | null
  /** The page doesn't know what the agent says of the row. */
  readonly unknown?: boolean
}

/**
 * `auto_context` counts only together with `declared`, whereas `own` works without it.
 */
interface SurfaceLayer {
  readonly declared?: boolean
  /** False: the page doesn't send it by itself. */
  readonly auto_context?: boolean
  /** The page keeps the value to itself. */
  readonly own?: boolean
  readonly delivery?: string
  readonly max_inline_chars?: number | null
}

export interface RowLayers {
  readonly agent?: AgentLayer
  readonly surface?: SurfaceLayer
  /**
   * The usual limit for this kind of value, used when neither person, agent nor page names one.
   */
  readonly default_max?: number
}

export interface ContextRuleLayers extends RowLayers {
  readonly user?: SavedRule | null
  readonly cap?: number
  /** Null when only the service knows the size. */
  readonly chars?: number | null
  /** The row says who is asking, and neither page nor agent may turn that off. */
  readonly identity?: boolean
}

export type Delivery = 'inline' | 'on_request' | 'off'

/**
 * The type parameter lets a resolved row hold deliveries that the rules themselves don't produce,
 * such as 'server'.
 */
interface ContextDecision<Delivered = Delivery> {
  readonly include: boolean
  readonly max_inline_chars: number
  readonly delivery: Delivered
  readonly decided_by: { readonly include: Decider; readonly max_inline_chars: Decider }
  /** The limit was cut to the highest one allowed. */
  readonly clamped: boolean
}

/** What may go along with a message. */
export interface ContextRow {
  readonly key: string
  readonly label: string
  readonly surfaceKey?: string
  readonly origin: string
  readonly value?: unknown
  readonly chars?: number
  readonly layers?: RowLayers
  readonly description?: string
  readonly type?: string
}

/**
 * `string & {}` admits any text from a receipt while editors still suggest the known names.
 */
export interface ResolvedContextRow extends ContextDecision<Delivery | 'server' | (string & {})> {
  readonly key: string
  readonly label: string
  readonly surfaceKey: string
  readonly origin: string
  readonly value?: unknown
  readonly chars: number | null
  readonly userRule: SavedRule | null
  readonly layers?: RowLayers
  readonly description?: string
  readonly type?: string
  readonly serverResolved?: true
  /** What the service says that the model got, and what it may ask for. */
  readonly delivered?: ServerRecord
  readonly onRequest?: ServerRecord
  readonly deliveredBlocks?: readonly ServerRecord[]
  readonly blockedBy?: string
  readonly fromReceipt?: true
}

export const isServerAuthoritativeKey = (key: string): boolean => ownValue(SERVER_AUTHORITATIVE_KEYS, key) !== undefined

type Decided<Value> = readonly [value: Value, by: Decider]

/**
 * Each step overrules the one before: the default yes, the page that holds back, the agent's kill
 * switch, and last the person. For a row that says who is asking, only the person can change the
 * yes.
 */
function decideInclude({ agent, surface, user, identity }: ContextRuleLayers): Decided<boolean> {
  const isDeclared = agent?.declared === true
  let decided: Decided<boolean> = [true, 'default']
  if (!identity) {
    if (surface?.declared === true && surface.auto_context === false) {
      // An agent that declares the row wins over a page that merely doesn't send it by itself.
      decided = isDeclared ? [true, 'agent'] : [false, 'page']
    }
    if (agent?.kill_switch === true && !isDeclared) decided = [false, 'agent']
    // Returns at once, so that not even the person's yes brings out a value that the page keeps to
    // itself.
    if (surface?.own === true) return [false, 'page']
  }
  // A saved rule may hold only a limit, and then it leaves this decision alone.
  return typeof user?.include === 'boolean' ? [user.include, 'you'] : decided
}

/**
 * Both spellings occur, and must mean the same.
 */
const isOnRequest = (delivery: string | undefined) => delivery === 'on_request' || delivery === 'on-request'

function decideLimit({ agent, surface, user, default_max: usual, identity }: ContextRuleLayers): Decided<number> {
  if (user?.max_inline_chars !== undefined) return [user.max_inline_chars, 'you']
  const ofAgent = agent?.declared === true ? agent.max_inline_chars : undefined
  // Delivery on request is the same as a page limit of 0, and so it beats any higher limit of the
  // agent. For an identity row that wish is passed over, but a limit given by the page still
  // counts.
  const ofPage = !identity && isOnRequest(surface?.delivery) ? 0 : surface?.max_inline_chars
  // The smaller limit wins, and a tie goes to the agent: 50 against 50 is the agent's, 50 against
  // 5 is the page's.
  if (isFiniteNumber(ofAgent) && !(isFiniteNumber(ofPage) && ofPage < ofAgent)) return [ofAgent, 'agent']
  if (isFiniteNumber(ofPage)) return [ofPage, 'page']
  return [isFiniteNumber(usual) ? usual : DEFAULT_INLINE_MAX_CHARS, 'default']
}

export const deliveryOf = (include: boolean, chars: number | null | undefined, limit: number): Delivery => {
  if (!include) return 'off'
  // A text as long as the limit still fits: 200 of 200 is inline, 201 isn't. An unknown size is
  // treated as too long, and a limit of 0 means on request even for an empty text.
  return chars === null || chars === undefined || limit === 0 || chars > limit ? 'on_request' : 'inline'
}

/** Whether a value goes along with a message, and how much of it travels inline. */
export function resolveContextRule(layers: ContextRuleLayers): ContextDecision {
  const read = { ...layers, user: readSavedRule(layers.user) }
  const cap = isFiniteNumber(layers.cap) ? layers.cap : DEFAULT_INLINE_CAP
  const [include, includedBy] = decideInclude(read)
  const [asked, limitedBy] = decideLimit(read)
  // If 60,000 is asked for and the cap is 50,000, the limit becomes 50,000 and `clamped` is true.
  // `decided_by` still names whoever asked.
  const limit = Math.min(asked, cap)
  return {
    include,
    max_inline_chars: limit,
    delivery: deliveryOf(include, layers.chars, limit),
    decided_by: { include: includedBy, max_inline_chars: limitedBy },
    clamped: asked > cap,
  }
}

function charsOf({ value, chars }: ContextRow, serverResolved: boolean): number | null {
  if (serverResolved) return null
  // A size given with the row is trusted over counting. A value whose text is still to be fetched
  // has no size yet, and otherwise only the content inside an envelope is counted.
  return chars ?? (isLazySource(value) ? null : contextValueChars(splitContextValue(value).content))
}

export function resolveContextRow(
  row: ContextRow,
  savedRules: SavedRules,
  cap: number = DEFAULT_INLINE_CAP,
  pageSurfaceKey?: string,
): ResolvedContextRow {
  const { key, label, surfaceKey = DEFAULT_SURFACE_KEY, origin, value, description, type } = row
  const serverResolved = isServerResolved(key, value)
  const usual = serverResolved ? null : serverDefaultMax(value)
  // The row's own layers come second, so a `default_max` given there replaces the one derived from
  // the value.
  const layers: RowLayers = { ...(usual !== null && { default_max: usual }), ...row.layers }
  const chars = charsOf(row, serverResolved)
  const userRule = lookupSavedRuleFor(savedRules, pageSurfaceKey, surfaceKey, key)
  // Depends on the key alone. It shields the row from a page or agent that would turn it off.
  const identity = isServerAuthoritativeKey(key)
  const decision = resolveContextRule({ ...layers, user: userRule, cap, chars, identity })
  // 'server' has to be spread after the decision to replace its delivery, and only for included
  // rows: one that is held back stays 'off'.
  return {
    ...decision,
    ...(serverResolved && decision.include && { delivery: 'server' }),
    key,
    label,
    surfaceKey,
    origin,
    value,
    chars,
    userRule,
    ...(description !== undefined && { description }),
    ...(type !== undefined && { type }),
    ...((row.layers || layers.default_max !== undefined) && { layers }),
    ...(serverResolved && { serverResolved }),
  }
}

/** The `context` of the turn request. */
export function buildContextWire(rows: readonly ResolvedContextRow[]): ServerRecord {
  // Two included rows with the same key leave one entry, that of the later row.
  const sent = rows.filter(({ include, value }) => include && value !== undefined)
  // `fromEntries` defines each key as the object's own, so even '__proto__' travels as an ordinary
  // key.
  return Object.fromEntries(
    sent.map(({ key, value, label, type, description, layers }) => {
      // What goes out is the page's own limit, not the resolved one.
      const pageLimit = layers?.surface?.max_inline_chars
      const facts = { label, ...(type && { type }), ...(description && { description }), pageLimit }
      return [key, contextValueWire(key, value, facts)]
    }),
  )
}

/** The keys of what could have gone along and doesn't. */
export const withheldKeys = (rows: readonly ResolvedContextRow[]): string[] => [
  ...new Set(rows.filter(({ include, value }) => !include && value !== undefined).map(({ key }) => key)),
]
