/*
 * Compares what the page decided for each row with what the service reports, and lays the report
 * over the rows for display. An index pairs the two sides: comparing uses up each receipt row as
 * it is matched, so the rest can be listed as the service's own, while displaying only looks. The
 * differences found for a pair are then sorted into those worth reporting and those that only show
 * a rule the page hasn't heard of. Fields that the receipt leaves out or gives in the wrong type
 * mostly count as no difference.
 */
import { isFiniteNumber, isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import {
  authoritativeChars,
  blocksForRow,
  blocksOf,
  type ContextReceipt,
  charsIn,
  deciderOf,
  deliveredFields,
  keyOf,
  type ReceiptRow,
  rowsOf,
  surfaceOf,
} from './receipt-rows'
import { deliveryOf, isServerAuthoritativeKey, type ResolvedContextRow } from './resolve'
import { readSavedRule } from './saved-rules'

/** Where the service's account differs from what the page meant. */
export interface ContextMismatch {
  /**
   * The key of the row, or '*' when the finding concerns the person's rules as a whole.
   */
  readonly key: string
  readonly field: 'missing' | 'include' | 'max_inline_chars' | 'delivery' | 'user_rule'
  readonly expected: unknown
  readonly actual: unknown
  /**
   * Set only when a self check blocked a value that the page had included.
   */
  readonly reason?: 'self_check'
}

export interface ReceiptComparison {
  readonly mismatches: readonly ContextMismatch[]
  /** What the service lists beside the page's own rows. */
  readonly systemRows: readonly ReceiptRow[]
  /**
   * True unless the receipt says false outright, so silence counts as reading.
   */
  readonly modelReadsContext: boolean
}

/**
 * Written as JSON so that two different pairs can't give the same text, whatever characters they
 * contain.
 */
const placeOf = (surfaceKey: string, key: string) => JSON.stringify([surfaceKey, key])

/** Finds the receipt's row for a key, best on the same surface. Each is looked at once, however many there are. */
class ReceiptIndex {
  /**
   * Each receipt row stands in both maps. Taking it from one leaves it in the other, and `#taken`
   * makes the second meeting harmless.
   */
  readonly #bySurface = new Map<string, ReceiptRow[]>()
  readonly #byKey = new Map<string, ReceiptRow[]>()
  readonly #taken = new Set<ReceiptRow>()

  constructor(readonly rows: readonly ReceiptRow[]) {
    // The next one is taken from the end.
    for (const row of rows.toReversed()) {
      const place = placeOf(surfaceOf(row), keyOf(row))
      // The list is created on the first row of a place and stored again unchanged later, so rows
      // with the same place gather in one array.
      this.#bySurface
        .set(place, this.#bySurface.get(place) ?? [])
        .get(place)
        ?.push(row)
      this.#byKey
        .set(keyOf(row), this.#byKey.get(keyOf(row)) ?? [])
        .get(keyOf(row))
        ?.push(row)
    }
  }

  /**
   * Uses nothing up, so several page rows may get the same receipt row. It reads the ends of the
   * lists that `take` shortens, so one index should serve only one of the two ways.
   */
  first({ surfaceKey, key }: ResolvedContextRow): ReceiptRow | undefined {
    return this.#bySurface.get(placeOf(surfaceKey, key))?.at(-1) ?? this.#byKey.get(key)?.at(-1)
  }

  /** Finds the row in the same way, but answers each row only once. */
  take({ surfaceKey, key }: ResolvedContextRow): ReceiptRow | undefined {
    // The row's own surface is tried first, and then any surface with the same key.
    for (const rows of [this.#bySurface.get(placeOf(surfaceKey, key)), this.#byKey.get(key)]) {
      // Every entry popped is gone for good, even one that is skipped. With two entries for each
      // receipt row, all calls together stay linear, also when thousands of rows share a key.
      for (let row = rows?.pop(); row; row = rows?.pop()) {
        if (this.#taken.has(row)) continue
        this.#taken.add(row)
        return row
      }
    }
    return undefined
  }

  /**
   * Meaningful only once every page row has had its turn at `take`. The order is that of the
   * receipt.
   */
  get left(): ReceiptRow[] {
    return this.rows.filter((row) => !this.#taken.has(row))
  }
}

interface Comparison {
  readonly row: ResolvedContextRow
  readonly told: ReceiptRow
  readonly cap: unknown
  readonly modelReadsContext: boolean
}

/**
 * Either sign is enough: any truthy state, or the delivery itself.
 */
const isHeldCopy = ({ held_copy_state: state, delivery }: ReceiptRow) => Boolean(state) || delivery === 'held_copy'

function hasSameLimit({ row, told, cap }: Comparison): boolean {
  const { max_inline_chars: expected, clamped } = row
  const { max_inline_chars: actual } = told
  if (!isFiniteNumber(actual)) return true
  // An exact match is asked for unless the page cut its limit to its own highest one and the
  // service names a different cap.
  if (!clamped || !isFiniteNumber(cap) || cap === expected) return actual === expected
  // The page knows only that more was asked for than it allowed. With 500 here and a cap of 700,
  // anything from 500 to 700 fits, and 499 or 701 doesn't. With a cap of 300, only 300 fits.
  return actual >= Math.min(expected, cap) && actual <= cap
}

/** How the row should have been delivered, given the size that the service has measured. */
function expectedDelivery({ include, chars, delivery, max_inline_chars: limit }: ResolvedContextRow, told: ReceiptRow) {
  const actualChars = charsIn(told)
  // The page's decision is worked out anew only if both sizes are known and differ. A text of 5
  // that the service counts as 500 goes over a limit of 200, so 'on_request' is then expected
  // instead of 'inline'.
  const isResized = include && chars !== null && actualChars !== null && chars !== actualChars
  return isResized ? deliveryOf(include, actualChars, limit) : delivery
}

function* differences(comparison: Comparison): Generator<Omit<ContextMismatch, 'key'>> {
  const { row, told, modelReadsContext } = comparison
  const { include, delivery, userRule, layers, serverResolved } = row
  // A receipt that is silent about inclusion is taken to agree.
  const isIncluded = typeof told.include === 'boolean' ? told.include : include
  // The page had said that it doesn't know the agent's rules, so the agent's no is news and not a
  // contradiction. Nothing else of this row is compared either.
  if (layers?.agent?.unknown === true && include && !isIncluded && deciderOf(told, 'include') === 'agent') return

  if (include !== isIncluded) yield { field: 'include', expected: include, actual: isIncluded }
  const { consumed_as: consumedAs, consumed_into: consumedInto } = told
  if (consumedAs === 'unaccounted' && include) {
    yield { field: 'missing', expected: delivery, actual: 'unaccounted' }
  }
  // Only an empty list counts as expanded into nothing. A missing list says nothing, and is passed
  // over.
  if (consumedAs === 'expanded' && include && isIncluded && Array.isArray(consumedInto) && consumedInto.length === 0) {
    yield { field: 'missing', expected: delivery, actual: 'expanded_into_nothing' }
  }

  const isOfServer = serverResolved === true || isServerAuthoritativeKey(row.key)
  const isOwnDelivery = !isOfServer && !isHeldCopy(told)
  // For values of the service and for held copies, the limit is compared only if the person set
  // one. A value that was consumed has no limit to compare.
  const comparesLimit = !consumedAs && (isOwnDelivery || userRule?.max_inline_chars !== undefined)
  if (comparesLimit && !hasSameLimit(comparison)) {
    yield { field: 'max_inline_chars', expected: row.max_inline_chars, actual: told.max_inline_chars }
  }

  const isBlocked = told.blocked_by === 'self_check' && include
  // This stands in for the ordinary comparison of delivery, which is skipped below so that one
  // block isn't reported twice.
  if (isBlocked) yield { field: 'delivery', expected: delivery, actual: told.delivery, reason: 'self_check' }
  const expected = expectedDelivery(row, told)
  const areSizesKnown = row.chars !== null && charsIn(told) !== null
  // Delivery depends on the size, so it is compared only where both sides know one, and only if
  // the model reads context at all.
  const comparesDelivery = !isBlocked && !consumedAs && modelReadsContext && isOwnDelivery && areSizesKnown
  if (comparesDelivery && typeof told.delivery === 'string' && told.delivery !== expected)
    yield { field: 'delivery', expected, actual: told.delivery }

  // Read through the same reader as the page's rules, so extra fields in the receipt make no
  // difference.
  const savedRule = readSavedRule(told.user_rule)
  // Compared field by field, since the two rules are separate objects. No rule and a rule without
  // these fields come out the same.
  const isSameRule =
    userRule?.include === savedRule?.include && userRule?.max_inline_chars === savedRule?.max_inline_chars
  if (!isSameRule) yield { field: 'user_rule', expected: userRule, actual: savedRule }
}

export function compareReceipt(rows: readonly ResolvedContextRow[], receipt: ContextReceipt): ReceiptComparison {
  const index = new ReceiptIndex(rowsOf(receipt))
  const modelReadsContext = receipt.model_reads_context !== false
  const mismatches = rows.flatMap((row): ContextMismatch[] => {
    const { key, include, delivery, decided_by: decidedBy } = row
    const told = index.take(row)
    if (told) {
      const found = differences({ row, told, cap: receipt.cap, modelReadsContext })
      return Array.from(found, (difference) => ({ key, ...difference }))
    }
    // A row that was held back may be absent from the receipt. One that the person decided on must
    // be there, even if the decision was no.
    const isMissed = include || decidedBy.include === 'you'
    return isMissed ? [{ key, field: 'missing', expected: delivery, actual: null }] : []
  })
  // `left` must be read after the loop over the rows, as each `take` there shortens it.
  return { mismatches, systemRows: index.left, modelReadsContext }
}

export interface ReceiptVerdict {
  readonly mismatches: readonly ContextMismatch[]
  /** The service knows a rule of the person that this page hasn't heard of yet. */
  readonly ruleLag: readonly ContextMismatch[]
}

const ANY_KEY = '*'

/**
 * The page has no rule and the service has one. The reverse, or two different rules, remains a
 * mismatch.
 */
const isRuleLag = ({ key, field, expected, actual }: ContextMismatch) =>
  field === 'user_rule' && key !== ANY_KEY && expected === null && actual !== null

/** Picks from the receipt the differences that somebody should hear about. */
export function judgeContextReceipt(
  rows: readonly ResolvedContextRow[] | null | undefined,
  receipt: ContextReceipt,
): ReceiptVerdict {
  // Without rows there is nothing to compare, but complaints that the receipt itself makes still
  // count.
  const compared = rows ? compareReceipt(rows, receipt).mismatches : []
  // Stricter than the comparison, which lets silence pass: a difference in delivery is reported
  // only if the receipt says outright that the model reads context.
  const told = compared.filter(({ field }) => field !== 'delivery' || receipt.model_reads_context === true)
  // Values that the service received though they were excluded. They are found from the receipt
  // alone, so they need no row of the page.
  const sentAnyway = rowsOf(receipt)
    .filter((row) => row.client_sent_excluded === true)
    .map((row): ContextMismatch => ({ key: keyOf(row), field: 'include', expected: false, actual: 'sent' }))
  const { rules_error: rulesError } = receipt
  const unread: ContextMismatch = { key: ANY_KEY, field: 'user_rule', expected: 'read', actual: rulesError }
  const all = [...told, ...sentAnyway, ...(rulesError ? [unread] : [])]
  // Both lists use the same test, so each finding lands in exactly one of them.
  return { mismatches: all.filter((mismatch) => !isRuleLag(mismatch)), ruleLag: all.filter(isRuleLag) }
}

/** The rows with what the service says has become of them. */
export function applyReceiptToRows(
  rows: readonly ResolvedContextRow[],
  receipt: ContextReceipt | null | undefined,
): readonly ResolvedContextRow[] {
  if (!isRecord(receipt)) return rows
  const index = new ReceiptIndex(rowsOf(receipt))
  const blocks = blocksOf(receipt)
  return rows.map((row) => {
    // Looks without using up, so two page rows with one key can both show the same receipt row.
    const told = index.first(row)
    if (!told) return row
    const owned = blocksForRow(row.key, blocks)
    // Spread last below, so the sum with blocks replaces the plain size, and null leaves the
    // earlier one. Size, limit and delivery are taken from the receipt only for rows that the
    // service resolves; for the others the page's own decision stays visible.
    const chars = authoritativeChars(told, owned)
    const blockedBy = textFieldOf(told, 'blocked_by')
    return {
      ...row,
      ...deliveredFields(told),
      ...(owned.length > 0 && { deliveredBlocks: owned }),
      ...(row.serverResolved && {
        chars: charsIn(told),
        ...(isFiniteNumber(told.max_inline_chars) && { max_inline_chars: told.max_inline_chars }),
        ...(typeof told.delivery === 'string' && { delivery: told.delivery }),
        ...(blockedBy && { blockedBy }),
        fromReceipt: true,
      }),
      ...(chars !== null && { chars }),
    }
  })
}
