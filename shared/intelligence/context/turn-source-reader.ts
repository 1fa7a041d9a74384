/*
 * Asks the host's sources for facts before a turn, each under a time budget, and merges the
 * answers into the request body. `collect` and `preview` ask all sources at once through `ask`,
 * which turns lateness and failure into a reported skip instead of an error. Successful previews
 * go into a map that the reader holds, and `collect` falls back to it when a source gives no
 * answer in time. The merged contribution is then laid under the body's own values by
 * `applyTurnContribution`.
 */
import { nap } from '@quendal/kit/nap'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import type { ServerRecord } from '../turn/state'
import type {
  TurnContribution,
  TurnPhase,
  TurnSource,
  TurnSourceReader,
  TurnSourceRequest,
  TurnSourceSkip,
  TurnSourcesPort,
} from './turn-sources'

const CONTRIBUTE_BUDGET_MS = 1500
const PREVIEW_BUDGET_MS = 15_000
const LATE_BUDGET_MS = 500
/**
 * Both limits are themselves allowed.
 */
const [SHORTEST_LATE_BUDGET_MS, LONGEST_LATE_BUDGET_MS] = [50, 3000]

type Contribution = TurnContribution | null

/** Undefined when there was no answer in time. */
type Answer = { readonly contribution: Contribution } | undefined

type Ask = () => ReturnType<TurnSource['contribute']>

const SOURCES_UNREAD = "intelligence turn-sources: the host's sources could not be read"

/**
 * The sources are read anew on each use, so a function can give a different list from one call to
 * the next. One that throws is reported and counts as having no sources.
 */
function sourcesOf({ sources }: TurnSourcesPort, complaint = SOURCES_UNREAD): readonly TurnSource[] {
  try {
    return (typeof sources === 'function' ? sources() : sources) ?? []
  } catch (failure) {
    console.error(complaint, failure)
    return []
  }
}

/**
 * The setting comes from the host as an unknown value, so it is checked here: "80" becomes 80,
 * while a blank text, 80.5, 20 or 5000 gives the usual 500. The method is called again for each
 * late question, so a changed setting takes effect at once.
 */
function lateBudgetOf(port: TurnSourcesPort): number {
  try {
    const given = port.lateBudgetMs?.()
    const budget = typeof given === 'string' && given.trim() !== '' ? Number(given) : given
    const isUsable = isFiniteNumber(budget) && Number.isInteger(budget)
    if (isUsable && budget >= SHORTEST_LATE_BUDGET_MS && budget <= LONGEST_LATE_BUDGET_MS) return budget
  } catch {
    // The host's own setting can't be read, so the usual time holds.
  }
  return LATE_BUDGET_MS
}

/**
 * A host that listens gets the skip instead of the console. If its listener throws, the warning is
 * printed after all, and the turn goes on.
 */
function tellSkip({ onSkip }: TurnSourcesPort, skip: TurnSourceSkip) {
  const warn = () => console.warn(`[turn-sources] ${skip.message}`, skip.cause === 'timeout' ? '' : skip.cause)
  if (!onSkip) return warn()
  try {
    onSkip(skip)
  } catch {
    warn()
  }
}

/** The first that names a capability or a context value counts. */
function mergeContributions(contributions: readonly Contribution[]): Contribution {
  const given = contributions.filter((contribution) => contribution !== null)
  // Null means that nobody contributed. A source that answered with an empty object still makes
  // the result an object.
  if (given.length === 0) return null
  const merged = (name: 'capabilities' | 'context') => {
    const all = new Map<string, unknown>()
    for (const [key, value] of given.flatMap((contribution) => Object.entries(contribution[name] ?? {}))) {
      // `has` is asked rather than the value, because null is a valid state: an earlier null keeps
      // its place against a later "on".
      if (!all.has(key)) all.set(key, value)
    }
    return all.size > 0 ? { [name]: Object.fromEntries(all) } : {}
  }
  // The first reference that is neither null nor undefined counts, so a source can leave it empty
  // without blocking the next.
  const deviceRef = given
    .map((contribution) => contribution.deviceRef)
    .find((reference) => (reference ?? null) !== null)
  return { ...merged('capabilities'), ...merged('context'), ...(deviceRef !== undefined && { deviceRef }) }
}

export function readerForPort(port: TurnSourcesPort): TurnSourceReader {
  /** The last previews, by conversation. A new map begins when they are forgotten, and late ones go into the old. */
  let previews = new Map<string, Contribution>()
  // The pair is written as JSON so that no two different pairs give the same key, and a null
  // conversation differs from one named "null".
  const keyOf = (source: TurnSource, conversationId: string | null) => JSON.stringify([source.id, conversationId])

  // Races the source against its budget. Undefined stands for no answer, whether late or failed,
  // and by then the skip has been told. The source itself is not interrupted; its answer is just
  // no longer waited for.
  async function ask(sourceId: string, request: TurnSourceRequest, budgetMs: number, contribute: Ask): Promise<Answer> {
    const { conversationId, phase } = request
    const settled = new AbortController()
    let cause: unknown = 'timeout'
    try {
      // The async wrapper turns a direct throw into a rejection that the `catch` below sees.
      // Wrapping the contribution in an object keeps an answer of null apart from the undefined of
      // the timer.
      const answer = (async () => ({ contribution: (await contribute()) ?? null }))()
      const timer = nap(budgetMs, settled.signal).then(() => undefined)
      // The timer is aborted when the answer comes first, which is no failure.
      timer.catch(() => {})
      const first = await Promise.race([answer, timer])
      if (first) return first
      // A late failure concerns nobody any more.
      answer.catch(() => {})
    } catch (failure) {
      cause = failure
    } finally {
      // Ends the timer when the answer or a failure came first, so that it doesn't run on for the
      // rest of the budget.
      settled.abort()
    }
    const what = request.purpose === 'preview' ? 'preview' : `${phase} request`
    const why = cause === 'timeout' ? `did not answer within ${budgetMs}ms` : 'failed'
    const message = `Context source "${sourceId}" ${why}; this ${what} went without it.`
    tellSkip(port, { sourceId, conversationId, phase, cause, budgetMs, message })
    return undefined
  }

  // With no answer, the last preview stands in, unless the source forbids that; then its
  // `whenLate` gets a second, shorter chance. At the highest late budget a source can thus take
  // 1500 + 3000 = 4500 ms in all. An answer of null is an answer, and no fallback follows it.
  async function contributionOf(source: TurnSource, request: TurnSourceRequest): Promise<Contribution> {
    const answer = await ask(source.id, request, CONTRIBUTE_BUDGET_MS, () => source.contribute(request))
    if (answer) return answer.contribution
    if (source.staleAnswer !== 'never') return previews.get(keyOf(source, request.conversationId)) ?? null
    if (!source.whenLate) return null
    const late = await ask(`${source.id}:late`, request, lateBudgetOf(port), () => source.whenLate?.(request))
    return late?.contribution ?? null
  }

  async function previewOf(source: TurnSource, request: TurnSourceRequest): Promise<Contribution> {
    // The map is taken before the wait. If `forgetPreviews` runs meanwhile, the answer lands in
    // the old map, where `collect` doesn't look.
    const known = previews
    const key = keyOf(source, request.conversationId)
    const answer = await ask(source.id, request, PREVIEW_BUDGET_MS, () => source.contribute(request))
    if (!answer) return previews.get(key) ?? null
    // An answer of null removes the older preview, which would otherwise still stand in for a late
    // source.
    if (answer.contribution) known.set(key, answer.contribution)
    else known.delete(key)
    return answer.contribution
  }

  return {
    async collect(request) {
      const contributions = sourcesOf(port).map((source) => contributionOf(source, request))
      // `Promise.all` keeps the order of the sources, on which the merging relies to let the first
      // one win.
      return mergeContributions(await Promise.all(contributions))
    },
    async preview(request) {
      // `purpose` comes last so that nothing in the request can replace it, while the phase is a
      // default.
      const asked = { phase: 'start' satisfies TurnPhase as TurnPhase, ...request, purpose: 'preview' } as const
      return mergeContributions(await Promise.all(sourcesOf(port).map((source) => previewOf(source, asked))))
    },
    hasSources: () => sourcesOf(port).length > 0,
    subscribe(listener) {
      // Covers the sources that exist at this moment; one that the host adds later is not
      // subscribed to. A source that throws here is reported, and the others are still subscribed.
      const leave = sourcesOf(port).map((source) => {
        try {
          return source.subscribe?.(listener)
        } catch (failure) {
          console.error(`intelligence turn-sources: source "${source.id}" tells of no changes`, failure)
          return undefined
        }
      })
      return () => {
        for (const stop of leave) stop?.()
      }
    },
    forgetPreviews() {
      previews = new Map()
    },
    warm() {
      for (const source of sourcesOf(port, `${SOURCES_UNREAD} to warm them`)) {
        try {
          source.warm?.()
        } catch (failure) {
          const later = 'its send reads it then'
          console.error(`intelligence turn-sources: source "${source.id}" failed to warm; ${later}`, failure)
        }
      }
    },
  }
}

const textsOf = (value: unknown) => (Array.isArray(value) ? value.filter((text) => typeof text === 'string') : [])

/** The body with what the sources add. What it holds itself counts. */
export function applyTurnContribution(body: ServerRecord, contribution: Contribution): ServerRecord {
  // A contribution of null gives two empty records, and the body is then returned as the same
  // object, without a copy.
  const { capabilities = {}, context = {} } = contribution ?? {}
  const names = Object.keys(capabilities)
  const withContext =
    Object.keys(context).length > 0 ? { ...body, context: { ...context, ...Object(body.context) } } : body
  if (names.length === 0) return withContext
  const client = isRecord(body.client) ? body.client : {}
  const own = isRecord(client.state) ? client.state : {}
  // A capability with a null state is still named in the list below, but gets no entry in the
  // state.
  const added = Object.entries(capabilities).filter(([, state]) => (state ?? null) !== null)
  const state = { ...Object.fromEntries(added), ...own }
  // The body's own names come first, and a name that both sides give appears once.
  const all = [...new Set([...textsOf(client.capabilities), ...names])]
  return {
    ...withContext,
    client: { ...client, capabilities: all, ...(Object.keys(state).length > 0 && { state }) },
  }
}
