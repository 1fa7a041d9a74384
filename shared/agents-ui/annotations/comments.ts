import { callAll, dbOverHost, platform } from '@quendal/data'
import { isFiniteNumber } from '@quendal/kit/format'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { annotationsHasSession, annotationsUserId, commentDb, commentListFunction } from '../host/annotation-access'
import { sidecarErrorOf } from '../host/failure-sentences'
import {
  type AnnotationAuthor,
  type AnnotationReply,
  type AnnotationSource,
  anchorOf,
  type CommentThread,
} from './items'

/** A comment or a reply as the database lists it. Any field may be missing. */
type CommentRow = Readonly<Record<string, unknown>> & { readonly id: string }

export interface CommentThreads {
  readonly items: CommentThread[]
  /** Whether threads can be resolved. An older database doesn't know of that. */
  readonly collaborationDoors: boolean
}

const textOrNull = (value: unknown) => stringOrEmpty(value) || null

export function commentAuthorOf(row: Readonly<Record<string, unknown>>): AnnotationAuthor {
  const id = textOrNull(row.created_by)
  const agentId = textOrNull(row.author_agent_id)
  if (agentId || row.created_by_tier === 'agent') {
    const name = stringOrEmpty(row.author_agent_name) || 'Agent'
    return { id, name, picture: null, agent: { id: agentId, name } }
  }
  if (row.created_by_tier === 'system') return { id, name: 'System', picture: null, system: true }
  const name = stringOrEmpty(row.author_display_name) || stringOrEmpty(row.author_email) || 'Someone'
  return { id, name, picture: textOrNull(row.author_avatar_url) }
}

const isCommentRow = (row: unknown): row is CommentRow => isRecord(row) && stringOrEmpty(row.id) !== ''

/** What threads and replies have in common. */
function writingOf(row: CommentRow, userId: string | null) {
  return {
    body: stringOrEmpty(row.body).trim(),
    author: commentAuthorOf(row),
    createdAt: stringOrEmpty(row.created_at),
    mine: userId !== null && row.created_by === userId,
    version: isFiniteNumber(row.version) ? row.version : null,
    editedAt: textOrNull(row.edited_at),
  }
}

/** The rows as threads. A reply whose thread isn't among them is left out. */
export function commentThreadsOf(answered: readonly unknown[], userId: string | null): CommentThreads {
  const rows = answered.filter(isCommentRow)
  const replies = Map.groupBy(
    rows.filter(({ parent_id: parent }) => textOrNull(parent)),
    ({ parent_id: parent }) => parent,
  )
  const replyOf = (row: CommentRow): AnnotationReply => ({ id: row.id, ...writingOf(row, userId) })
  const items = rows.flatMap((row): CommentThread[] => {
    if (textOrNull(row.parent_id)) return []
    const suggestedText = typeof row.suggested_text === 'string' ? row.suggested_text : null
    const clientRequestId = stringOrEmpty(row.client_request_id)
    return [
      {
        key: `comment:${row.id}`,
        kind: suggestedText === null ? 'comment' : 'suggestion',
        saveState: 'confirmed',
        anchor: anchorOf(row.anchor),
        ...writingOf(row, userId),
        replies: (replies.get(row.id) ?? []).map(replyOf),
        suggestedText,
        resolvedAt: textOrNull(row.resolved_at),
        commentId: row.id,
        ...(clientRequestId && { clientRequestId }),
      },
    ]
  })
  return { items, collaborationDoors: rows.every((row) => Object.hasOwn(row, 'resolved_at')) }
}

export async function readCommentThreads({
  token,
  id,
}: Pick<AnnotationSource, 'token' | 'id'>): Promise<CommentThreads> {
  if (!(await annotationsHasSession())) return { items: [], collaborationDoors: true }
  try {
    const db = dbOverHost(await commentDb())
    const door = platform[commentListFunction()]
    const rows = await callAll(db, door, { p_entity_type: token, p_entity_id: id }, { order: 'function' })
    return commentThreadsOf(rows, annotationsUserId())
  } catch (failure) {
    throw sidecarErrorOf('loading the comments', failure)
  }
}
