/*
 * Lets the application supply what the views know of a conversation's actions and directives. Both
 * hooks hand useHostHook a reader of the app capability together with a default hook, then call
 * whichever it returns with the conversation's id.
 */
import { useHostHook } from '@quendal/kit/host-hook'
import { readHostCapability } from '@quendal/rich-content/host'
import type { ApplyStateReader } from '../directives/host'
import { type ConversationReceipts, useActionLedgerReceipts } from './action-ledger'

/** What the application knows of the directives that a conversation has carried out. */
export interface DirectiveLedger {
  readonly applyState?: ApplyStateReader
  /** Rises when the ledger changes. */
  readonly version?: unknown
}

/**
 * Merged into AppFunctions, so that the host's app record and the hooks below agree on these
 * signatures.
 */
declare module '@quendal/rich-content/blocks/app-bindings/app-record' {
  interface AppFunctions {
    useConversationReceipts(conversationId: string | null): ConversationReceipts
    useDirectiveLedger(conversationId: string | null): DirectiveLedger | null | undefined
  }
}

const noLedger = () => null

export function useConversationReceipts(conversationId: string | null): ConversationReceipts {
  const useChosen = useHostHook(() => readHostCapability('app')?.useConversationReceipts, useActionLedgerReceipts)
  return useChosen(conversationId)
}

export function useDirectiveLedger(conversationId: string | null): DirectiveLedger | null | undefined {
  const useChosen = useHostHook(() => readHostCapability('app')?.useDirectiveLedger, noLedger)
  return useChosen(conversationId)
}
