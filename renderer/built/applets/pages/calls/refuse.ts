import { type AppletRefusal, appletRefusal } from '@quendal/applets/contract'
import { appletErrorOf } from '@quendal/applets/jobs/refusals'
import type { DataPortResult } from '@quendal/data/entity'
import type { PageCallAnswer } from '../bridge/messages'

export const refuse = (code: string, message: string): AppletRefusal => appletRefusal(code, message)

export const answer = (data: unknown): PageCallAnswer => ({ ok: true, data })

/** What the applet's data port answered, in the words for pages. */
export const answerOf = (result: DataPortResult<unknown>): PageCallAnswer =>
  result.ok ? answer(result.data ?? null) : { ok: false, error: appletErrorOf(result.error) }

export const ROW_IS_GONE = refuse('not_found', 'This record is not here any more.')

/** Whoever has gone on, while it was looked up where the page leads, is not to be taken away from there. */
export const PAGE_IS_GONE = refuse('permission_denied', 'The page was left before this could open.')

export const VERSION_REQUIRED = refuse(
  'version_required',
  "orvek.update needs the row's _version as read (row._version, as orvek.rows returned it), so a newer change is never overwritten. Pass the row itself — orvek.update(alias, row, patch) — and both come with it.",
)

export const undeclaredSource = (alias: string) =>
  refuse('undeclared_source', `This Applet has no data source called "${alias}".`)
