import { onPersonChange } from '@quendal/auth/custody/person-change'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useCallback, useEffect, useState } from 'react'
import { useConversationReceipts } from '../host/conversation-ledgers'
import { type CreatedProject, findCreatedProject } from './find-created-project'
import { startLookupPass } from './lookup-pass'
import type { ProjectProposal } from './proposal'

export type LookupStatus = 'idle' | 'polling' | 'resolved' | 'exhausted'

interface CreatedProjectPoll {
  readonly status: LookupStatus
  readonly data: CreatedProject | null
  /** Looks once more. It settles when that has ended. */
  recheck(): Promise<void>
}

interface LookupPass {
  /** Tells whoever asked for the pass that it has ended. */
  settle(): void
}

const FIRST_PASS: LookupPass = { settle() {} }

const keyOf = (proposal: ProjectProposal | null) =>
  proposal && `${proposal.slug ?? ''}:${proposal.name}:${proposal.tasks.length}`

/** Watches for the project of a proposal until it exists. */
export function useCreatedProjectPoll(
  proposal: ProjectProposal | null,
  conversationId: string | null,
): CreatedProjectPoll {
  const { receipts, loaded } = useConversationReceipts(conversationId)
  const latest = useLatestRef({ proposal, receipts })
  const key = keyOf(proposal)
  const [pass, setPass] = useState<LookupPass>(FIRST_PASS)
  const [ended, setEnded] = useState<{ pass: LookupPass; key: string; project: CreatedProject | null }>()
  // Waits for the ledger, which tells this project from others with the same name.
  const mayLook = loaded || conversationId === null

  useEffect(() => {
    if (key === null || !mayLook) return
    async function find(): Promise<CreatedProject | null> {
      const named = latest.current.receipts.flatMap(({ resourceIds = [] }) => resourceIds)
      return latest.current.proposal && findCreatedProject(latest.current.proposal, named)
    }
    const stop = startLookupPass(find, (project) => {
      setEnded({ pass, key, project })
      pass.settle()
    })
    return () => {
      stop()
      pass.settle()
    }
  }, [mayLook, key, pass, latest])

  // The next person may not see what was found for the one before.
  useEffect(() => onPersonChange(() => setPass({ settle() {} })), [])

  const recheck = useCallback(() => new Promise<void>((resolve) => setPass({ settle: resolve })), [])

  if (key === null) return { status: 'idle', data: null, recheck }
  if (ended?.pass !== pass || ended.key !== key) return { status: 'polling', data: null, recheck }
  return { status: ended.project ? 'resolved' : 'exhausted', data: ended.project, recheck }
}
