// Sources that show the saved answers of one kind. The server opens the table that holds them.
import {
  type AppletRecord,
  type AppletReport,
  type AppletSource,
  type AppletViewer,
  type EntitySource,
  type KindSource,
  toAppletError,
  trustFor,
} from '@quendal/applets/contract'
import { isPlainJobMessage, JOB_ERROR_SENTENCES, jobErrorKindOf } from '@quendal/applets/jobs/plain-job-error'
import { resultWithin } from '@quendal/data/changes/result-within'
import { listAll } from '@quendal/data/doors/facade'
import type { DataPortError } from '@quendal/data/entity'
import { textOr } from '@quendal/data/stored-values'
import { kind_definition } from '@quendal/data/tables/content_ir.generated'
import { entity_types } from '@quendal/data/tables/platform.generated'
import { fieldOf } from '@quendal/kit/unknown-value'
import { actionsAtHome } from '../../actions/actions-at-home'
import type { AppletHostRoot } from '../page-hosts'
import type { ActionRunResult } from '../ports'

/** One source that gives no answer must not hold up the others. */
export const OPENING_LIMIT_MS = 10_000

export type OpenedKindSource =
  | { readonly table: { readonly tableId: string; readonly organizationId: string } }
  | { readonly refusal: DataPortError }

type Candidate = KindSource | EntitySource

const isCandidate = (source: AppletSource): source is Candidate => 'entity' in source

/** The tokens that are kinds of values and no type of the platform's records. */
async function kindsAmong({ db, report }: AppletHostRoot, tokens: readonly string[]): Promise<ReadonlySet<string>> {
  if (tokens.length === 0) return new Set()
  try {
    const [kinds, types] = await Promise.all([
      listAll(db, kind_definition, (rows) => rows.in('kind', tokens), { columns: ['kind'] }),
      listAll(db, entity_types, (rows) => rows.in('token', tokens).eq('is_active', true), { columns: ['token'] }),
    ])
    const known = types.map(({ token }) => token)
    return new Set(kinds.flatMap(({ kind }) => (known.includes(kind) ? [] : kind)))
  } catch (failure) {
    report({ ...toAppletError(failure), where: 'data.kindSources' })
    return new Set()
  }
}

const WHY: readonly (readonly [RegExp, string])[] = [
  [/42501|permission denied|forbidden|\b403\b|no access|do not have access/i, 'You do not have access to it.'],
  [/not found|no such|does not exist|no table/i, 'The saved answers were not found.'],
  [/network|fetch|unreachable|failed to fetch|timed? ?out/i, 'The server could not be reached.'],
  [/cannot open|not provided/i, 'This page cannot open them.'],
]

const shortReason = (said: string) => WHY.find(([words]) => words.test(said))?.[1] ?? 'The server refused to open them.'

interface Unopened {
  /** What the server said; may be empty. */
  readonly reason: string
  readonly diagnostic: string
}

function wordsFor(alias: string, name: string, { reason, diagnostic }: Unopened): string {
  const kind = jobErrorKindOf({ code: '', message: reason, retryable: false, diagnostic })
  // `run_failed` fits whatever is not plain, and says less than the sentence below.
  if (kind && kind !== 'run_failed') return JOB_ERROR_SENTENCES[kind]
  if (reason && isPlainJobMessage(reason)) return reason
  const why = shortReason(`${reason} ${diagnostic}`)
  return `The "${alias}" source shows saved ${name} answers, and they could not be opened.\n${why}`
}

const reportOf = (alias: string, name: string, { reason, diagnostic }: Unopened): AppletReport => {
  const message = `Source "${alias}" (${name}) refused: ${reason || diagnostic || 'no reason given'}`
  return {
    code: 'kind_source_refused',
    message,
    retryable: false,
    diagnostic: diagnostic || message,
    where: `data.kindSource.${alias}`,
  }
}

function tableOf(answer: ActionRunResult) {
  const output = answer.status === 'applied' ? answer.output : undefined
  const [tableId, organizationId] = [fieldOf(output, 'table_id'), fieldOf(output, 'organization_id')]
  return typeof tableId === 'string' && typeof organizationId === 'string' ? { tableId, organizationId } : undefined
}

const ACTION = 'applet.source.kind_table'

async function openSource(
  root: AppletHostRoot,
  record: AppletRecord,
  alias: string,
  name: string,
): Promise<{ readonly table: NonNullable<ReturnType<typeof tableOf>> } | Unopened> {
  const { kindSourceTables } = root.options
  if (!kindSourceTables) {
    const reason = `The "${alias}" source shows saved ${name} answers, which this page cannot open.`
    return { reason, diagnostic: 'kindSourceTables port not provided' }
  }
  try {
    const actions = actionsAtHome(kindSourceTables, root, async () => record)
    const asked = actions.run({ name: ACTION, input: { applet_id: record.id, alias }, by: 'person' })
    const answer = await resultWithin(OPENING_LIMIT_MS, asked, null)
    if (!answer) return { reason: '', diagnostic: `${ACTION} timed out` }
    const table = tableOf(answer)
    if (table) return { table }
    return { reason: answer.message, diagnostic: `${ACTION} answered ${answer.status}: ${answer.message}` }
  } catch (failure) {
    return { reason: '', diagnostic: textOr(fieldOf(failure, 'message'), String(failure)) }
  }
}

/**
 * What lies behind each source of saved answers, by its alias. For a stranger's applet, which gets none, the server isn't even
 * asked: it would do so in the viewer's name and organization, and what it says against it would be told to the page.
 */
export async function openKindSources(
  root: AppletHostRoot,
  record: AppletRecord,
  viewer: AppletViewer,
): Promise<ReadonlyMap<string, OpenedKindSource>> {
  if (trustFor(viewer, record).records === 'never') return new Map()
  const candidates = record.sources.filter(isCandidate)
  const tokens = candidates.flatMap((source) => (source.kind === undefined ? source.entity : []))
  const kinds = await kindsAmong(root, [...new Set(tokens)])
  const opened = candidates
    .filter((source) => source.kind !== undefined || kinds.has(source.entity))
    .map(async ({ alias, entity }): Promise<[string, OpenedKindSource]> => {
      const name = entity.replaceAll('_', ' ')
      const answer = await openSource(root, record, alias, name)
      if ('table' in answer) return [alias, answer]
      root.report(reportOf(alias, name, answer))
      const diagnostic = answer.diagnostic || answer.reason
      const message = wordsFor(alias, name, answer)
      return [alias, { refusal: { code: 'missing_reference', message, ...(diagnostic && { diagnostic }) } }]
    })
  return new Map(await Promise.all(opened))
}
