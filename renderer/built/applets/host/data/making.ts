// A first save needs a table. These steps make it, whoever saves.
import { type AppletRecord, type AppletSource, toAppletError } from '@quendal/applets/contract'
import { read, update } from '@quendal/data'
import { listOf } from '@quendal/data/stored-values'
import { definition } from '@quendal/data/tables/app.generated'
import { stableJson } from '@quendal/kit/stable-json'
import { isRecord } from '@quendal/kit/unknown-value'
import type { AppletHostRoot } from '../page-hosts'
import { readViewer } from '../viewer'
import { isNewTable } from './declared-tables/declaration'
import { makeDeclaredTables } from './declared-tables/make'
import { type DataRefusal, refused, SIGN_IN_TO_SAVE, STILL_HERE, wordsOfFailure } from './refusals'
import { makeVisitorTables } from './visitor-tables'

export type Made<Result = undefined> = { readonly ok: true; readonly data: Result } | DataRefusal

const notSaved = (code: 'internal' | 'unreachable', why: string) =>
  refused(code, `Not saved yet: ${why.replace(/[^.!?]$/, '$&.')} ${STILL_HERE}`)

const MOST_TRIES = 5

/**
 * Puts the made tables into the applet's stored sources. Its author may be changing those at this very moment, so only
 * the entries that were made are replaced, and only in the row as it was just read.
 */
export async function bindMadeTables(
  { db }: Pick<AppletHostRoot, 'db'>,
  appletId: string,
  before: readonly AppletSource[],
  after: readonly AppletSource[],
): Promise<void> {
  const made = new Map(before.filter(isNewTable).map((source) => [source.alias, stableJson(source.new_table)]))
  function bound(stored: unknown): unknown {
    if (!isRecord(stored) || typeof stored.alias !== 'string') return stored
    const { new_table, ...rest } = stored
    if (new_table === undefined || made.get(stored.alias) !== stableJson(new_table)) return stored
    return { ...rest, ...after.find(({ alias }) => alias === stored.alias) }
  }

  for (let tries = 0; tries < MOST_TRIES; tries++) {
    const row = await read(db, definition, appletId, { columns: ['sources', 'updated_at'] })
    if (!row) throw new Error('The Applet is gone.')
    const stored = listOf(row.sources)
    const sources = stored.map(bound)
    if (sources.every((source, index) => source === stored[index])) return
    const written = await update(
      db,
      definition,
      appletId,
      { sources },
      { overwrite: true, where: (rows) => rows.eq('updated_at', row.updated_at) },
    )
    if (written.status === 'saved') return
  }
  throw new Error('The Applet was changed each time its new tables were to be noted in it.')
}

/** Makes the tables that the applet declares. Answers its record with them. */
export async function makeAppletTables(root: AppletHostRoot, record: AppletRecord): Promise<Made<AppletRecord>> {
  if (!record.sources.some(isNewTable)) return { ok: true, data: record }
  const { userId } = await readViewer(root)
  if (userId === null) return SIGN_IN_TO_SAVE
  try {
    const answer = await makeDeclaredTables(root.options.client, userId, record.organizationId, record.sources)
    if (!answer.ok) return notSaved(answer.code, answer.message)
    await bindMadeTables(root, record.id, record.sources, answer.sources).catch((failure) =>
      // The tables are there, and are found again by their names.
      root.report({
        ...toAppletError(failure),
        code: 'applet_rebind_failed',
        retryable: true,
        where: 'data.makeTables',
      }),
    )
    return { ok: true, data: { ...record, sources: answer.sources } }
  } catch (failure) {
    return notSaved('unreachable', wordsOfFailure(failure))
  }
}

/** Makes a visitor's own tables, in an organization of theirs. */
export async function makeVisitorCopies(root: AppletHostRoot, appletId: string): Promise<Made> {
  const { options } = root
  const viewer = await readViewer(root)
  const organizationId =
    viewer.activeOrganizationId ?? (viewer.anonymous ? null : await options.resolveOrganization?.())
  if (!organizationId) {
    return refused('organization_required', `Choose an organization to save in. ${STILL_HERE}`)
  }
  try {
    for (const { alias, dropped } of await makeVisitorTables(root, appletId, organizationId)) {
      if (dropped.length === 0) continue
      root.report({
        code: 'visitor_copy_columns_left_out',
        message: `Your copy of "${alias}" leaves out ${dropped.length} column(s) that point outside this Applet.`,
        retryable: false,
        diagnostic: dropped.map(String).join(', '),
        where: 'data.makeVisitorCopies',
      })
    }
    return { ok: true, data: undefined }
  } catch (failure) {
    const isRefused = toAppletError(failure, '').code !== ''
    return notSaved(isRefused ? 'internal' : 'unreachable', wordsOfFailure(failure))
  }
}
