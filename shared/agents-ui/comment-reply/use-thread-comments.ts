import { onPersonChange } from '@quendal/auth/custody/person-change'
import { useEffect, useState } from 'react'
import { readCommentThreads } from '../annotations/comments'
import type { CommentThread } from '../annotations/items'

const NONE: readonly CommentThread[] = []

/** The readings that are on their way. Replies to one record are drawn together, and share one. */
const onTheirWay = new Map<string, Promise<readonly CommentThread[]>>()

onPersonChange(() => onTheirWay.clear())

function readThreads(token: string, id: string): Promise<readonly CommentThread[]> {
  const record = JSON.stringify([token, id])
  const begun = onTheirWay.get(record)
  if (begun) return begun
  const read = readCommentThreads({ token, id })
    .then(({ items }) => items)
    .finally(() => {
      if (onTheirWay.get(record) === read) onTheirWay.delete(record)
    })
  onTheirWay.set(record, read)
  return read
}

/** The comment threads of a record; none until they have been read. */
export function useThreadComments(entity: string, id: string, replyId: string | null): readonly CommentThread[] {
  const [read, setRead] = useState<{ key: string; threads: readonly CommentThread[] }>()
  const [people, setPeople] = useState(0)
  useEffect(() => onPersonChange(() => setPeople((before) => before + 1)), [])
  const key = JSON.stringify([entity, id, replyId, people])
  useEffect(() => {
    let isGone = false
    readThreads(entity, id).then(
      (threads) => {
        if (!isGone) setRead({ key, threads })
      },
      (failure: unknown) => console.error('[comment reply] the thread could not be read', failure),
    )
    return () => {
      isGone = true
    }
  }, [entity, id, key])
  return read?.key === key ? read.threads : NONE
}
