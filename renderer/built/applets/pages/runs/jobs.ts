import type { JobRunRef, KeptJobRun } from '@quendal/applets/contract'
import { runStatusOf, runStream, toAppletError, trustIn } from '@quendal/applets/contract'
import { isOnlyAsked, lookForAskedRun, startKeptRun } from '@quendal/applets/jobs/asked-run'
import { fitJobInputs } from '@quendal/applets/jobs/fit-job-inputs'
import { withFieldBefore } from '@quendal/applets/jobs/into-target'
import { jobKeepKey } from '@quendal/applets/jobs/kept-run'
import { refusalOfOutdated } from '@quendal/applets/jobs/outdated-press'
import { stableJson } from '@quendal/kit/stable-json'
import { isPlainRecord, isRecord } from '@quendal/kit/unknown-value'
import type { PageCallAnswer } from '../bridge/messages'
import { answer, refuse } from '../calls/refuse'
import { rowIdOf } from '../calls/row-reference'
import type { PageCallContext } from '../page'
import { needsConfirm } from './job-costs'
import { jobNamed } from './job-named'
import { checkIntoTarget, type PageTarget } from './job-target'
import type { Keep } from './keep'
import { pageRunsOf } from './page-runs'

const LONGEST_KEY = 200

/**
 * A page finds its own runs alone. Whoever has made a chat without code may put a page in its place, which would get what was
 * answered there and nobody has agreed to give away. No job has an empty alias, so none of a chat's keys begins like these.
 */
const pageKeepKey = (...job: Parameters<typeof jobKeepKey>) => `/${jobKeepKey(...job)}`

const aliasesOf = ({ data }: PageCallContext) => data.record.sources.map(({ alias }) => alias)

/** The page hears of the run from now on, and may ask about it. */
function showRun({ visit }: PageCallContext, ref: JobRunRef): Promise<string> {
  visit.runs.set(ref.requestId, ref)
  return visit.subscribe(runStream(ref.requestId))
}

/** An answer of the last run may still be on its way to its row, which a new run must not lose. */
function followLast(context: PageCallContext, last: KeptJobRun | null | undefined, { kept }: Keep): void {
  const { into } = last ?? {}
  const isOwn = last && !last.done && last.requestId !== kept.requestId && last.mandateKey === kept.mandateKey
  if (isOwn && !isOnlyAsked(last) && into && aliasesOf(context).includes(into.source)) {
    void pageRunsOf(context.data.channel).follow({ ref: last, into }, { mayRejoin: true })
  }
}

/** For a reload. The run begins, and costs, whether or not there is room to remember it. */
async function remember({ data }: PageCallContext, keep: Keep | undefined): Promise<void> {
  if (!keep) return
  const { store, appletId, key, kept } = keep
  try {
    await store.write(appletId, key, kept)
  } catch (thrown) {
    data.channel.reportError({ ...toAppletError(thrown), where: `job(${key}).keep` })
  }
}

/** Starts one of the applet's jobs. */
export async function jobCall(context: PageCallContext, given: readonly unknown[]): Promise<PageCallAnswer> {
  const pressedAt = Date.now()
  const { data } = context
  const { channel, record, jobRuns } = data
  const [alias, inputs, asked] = given
  const found = jobNamed(record, alias, 'orvek.job')
  if (!('job' in found)) return found
  const { job } = found
  const options = isPlainRecord(asked) ? asked : {}
  const { key, userInput, into } = options
  const target =
    into === undefined || into === null
      ? null
      : await checkIntoTarget(channel.data, aliasesOf(context), job.alias, into)
  if (target && 'ok' in target) return target
  if (key !== undefined && key !== null && (typeof key !== 'string' || !key || key.length > LONGEST_KEY)) {
    const message = `orvek.job("${job.alias}") was given a "key" that is not a short text, so nothing ran. A key names one button's run (e.g. the row's _id).`
    return refuse('invalid_argument', message)
  }

  const [viewer, description, before] = await Promise.all([
    channel.viewer(),
    channel.intelligence.describe(job.key),
    target && withFieldBefore(channel.data, target.target),
  ])
  const outdated = refusalOfOutdated(pressedAt)
  if (outdated) return outdated
  if (before && !before.ok) return before
  const fitted = fitJobInputs(
    isRecord(inputs) ? inputs : undefined,
    typeof userInput === 'string' ? userInput : undefined,
    description.ok ? description.data : null,
  )
  if (!fitted.ok) return fitted
  const goal: PageTarget | null = before && { ...target?.target, ...before.data }
  const keepKey = pageKeepKey(job.alias, { ...(goal && { into: goal }), ...(typeof key === 'string' && { key }) })
  const keepOf = (kept: KeptJobRun) => jobRuns && { store: jobRuns, appletId: record.id, key: keepKey, kept }
  const last = await jobRuns?.read(record.id, keepKey).catch(() => null)
  const request = {
    key: job.key,
    organizationId: viewer.activeOrganizationId,
    appletId: record.id,
    surfaceName: record.surfaceName,
    ...fitted.data,
  }
  const started = await pageRunsOf(channel).startOnce(context.visit, stableJson([keepKey, request, goal]), () =>
    startKeptRun(channel.intelligence, request, goal ?? undefined, {
      read: async () => last,
      write: async (run) => remember(context, keepOf(run)),
    }),
  )
  if (!started.ok) return started

  const { ref, mayRejoin } = started.data
  const keep = keepOf({ ...ref, ...(goal && { into: goal }) })
  const subscriptionId = await showRun(context, ref)
  if (keep) followLast(context, last, keep)
  await remember(context, keep)
  const run = { ref, ...(goal && { into: goal, label: target?.label }), ...(keep && { keep }) }
  void pageRunsOf(channel).follow(run, { mayRejoin })
  return answer({ ref, subscriptionId, into: goal })
}

function readRef(given: unknown): JobRunRef | undefined {
  if (!isRecord(given)) return undefined
  const { requestId, conversationId, mandateKey, organizationId } = given
  if (typeof requestId !== 'string' || typeof conversationId !== 'string' || typeof mandateKey !== 'string')
    return undefined
  return { requestId, conversationId, mandateKey, ...(typeof organizationId === 'string' && { organizationId }) }
}

export async function jobResultCall(
  { data: { channel }, visit }: PageCallContext,
  [given, options]: readonly unknown[],
): Promise<PageCallAnswer> {
  const named = readRef(given)
  if (!named) return refuse('run_required', 'orvek.jobResult needs the run orvek.job answered.')
  const ref = visit.runs.get(named.requestId)
  if (!ref) {
    return refuse('run_not_found', 'This page did not start that run, so it cannot read its answer.')
  }
  return pageRunsOf(channel).resultOf(ref, isPlainRecord(options) ? options.value : undefined)
}

export async function jobAnswerCall(
  { data: { channel }, visit }: PageCallContext,
  [given, answers]: readonly unknown[],
): Promise<PageCallAnswer> {
  const named = readRef(given)
  if (!named) return refuse('run_required', 'orvek.runButton answered a run it does not know.')
  const ref = visit.runs.get(named.requestId)
  if (!ref) {
    return refuse('run_not_found', 'This page did not start that run, so it cannot answer for it.')
  }
  const texts = Object.entries(isRecord(answers) ? answers : {}).filter(([, text]) => typeof text === 'string')
  const result = await channel.intelligence.answer(ref, Object.fromEntries(texts))
  return result.ok ? answer(null) : result
}

export async function jobCostsCall(
  context: PageCallContext,
  [alias, asked]: readonly unknown[],
): Promise<PageCallAnswer> {
  const { record, viewerPays } = context.data
  const found = jobNamed(record, alias, 'orvek.runButton')
  if (!('job' in found)) return found
  // Where the application asks, the page's own question would be the second.
  if (viewerPays === false || (await trustIn(context.data.channel)).spend === 'press') return answer([])
  const { confirm, into } = isPlainRecord(asked) ? asked : {}
  const payload = { mandate: found.job.key, into: into === true ? { source: 'page' } : { state: true } }
  const asks = needsConfirm({ confirm: typeof confirm === 'boolean' ? confirm : 'auto', kind: 'run', payload })
  return answer(asks ? ['run_mandate'] : [])
}

function askedTarget(into: unknown): Pick<PageTarget, 'source' | 'id' | 'field'> | undefined {
  if (!isRecord(into)) return undefined
  const [source, id, field] = [into.source, rowIdOf(into.row), into.field]
  if (typeof source !== 'string' || typeof id !== 'string' || typeof field !== 'string') return undefined
  return source && id && field ? { source, id, field } : undefined
}

/** Finds the run that a button of the page had started before it was loaded anew. */
export async function jobRejoinCall(
  context: PageCallContext,
  [alias, asked]: readonly unknown[],
): Promise<PageCallAnswer> {
  const { channel, record, jobRuns: store } = context.data
  const found = jobNamed(record, alias, 'orvek.runButton')
  if (!('job' in found)) return found
  const { job } = found
  if (!store) return answer(null)
  const { key, into } = isPlainRecord(asked) ? asked : {}
  const wanted = askedTarget(into)
  const keepKey = pageKeepKey(job.alias, { ...(wanted && { into: wanted }), ...(typeof key === 'string' && { key }) })
  const last = await store.read(record.id, keepKey)
  if (!last || last.mandateKey !== job.key) return answer(null)
  const isOpen = isOnlyAsked(last) && !last.done
  const kept = isOpen ? await lookForAskedRun(channel.intelligence, last, record.id) : last
  if (isOpen) await remember(context, { store, appletId: record.id, key: keepKey, kept })
  if (isOnlyAsked(kept)) return answer(null)
  if (kept.failed) {
    // A failure is told only once.
    const { failed, ...told } = kept
    await store.write(record.id, keepKey, { ...told, done: true })
    return answer({ failed: { code: failed.code, message: failed.message } })
  }
  if (kept.done) return answer(null)
  const goal: PageTarget | undefined =
    kept.into && aliasesOf(context).includes(kept.into.source) ? kept.into : undefined
  if (wanted && (wanted.source !== goal?.source || wanted.id !== goal.id || wanted.field !== goal.field))
    return answer(null)

  const ref = readRef(kept)
  if (!ref) return answer(null)
  const read = await channel.intelligence.result(ref)
  if (!read.ok) return goal ? read : answer(null)
  const { status, text, envelope } = read.data
  if (!goal && (envelope || runStatusOf(status) !== 'open')) return answer(null)
  const subscriptionId = await showRun(context, ref)
  const keep: Keep = { store, appletId: record.id, key: keepKey, kept }
  void pageRunsOf(channel).follow({ ref, ...(goal && { into: goal }), keep }, { mayRejoin: true })
  return answer({ ref, subscriptionId, into: goal ?? null, status, text })
}
