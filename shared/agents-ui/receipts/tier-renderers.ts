import type { DecodedDirective, DirectiveClass } from '@quendal/content-ir/directives'
import { type ClientLazy, clientLazy } from '@quendal/kit/lazy'
import { registerDirectiveRenderer } from '../directives/renderers'

// Each has a chunk of its own, so that a page with one reference loads no card of a project.
const ReferenceRenderer = clientLazy(async () => (await import('../reference')).ReferenceRenderer)
const ReferenceCardsRenderer = clientLazy(async () => (await import('../reference/cards')).ReferenceCardsRenderer)
const ContextGroomRenderer = clientLazy(async () => (await import('../context-groom')).ContextGroomRenderer)
const CreateProjectWithTasksRenderer = clientLazy(
  async () => (await import('../create-project-with-tasks')).CreateProjectWithTasksRenderer,
)
const CommentReplyRenderer = clientLazy(async () => (await import('../comment-reply')).CommentReplyRenderer)

type TierRenderer = readonly [DirectiveClass, ClientLazy<{ directive: DecodedDirective }>, noun?: string]

/** The package's own renderers, each with the class that it draws, or with the one noun of it. */
export const TIER_RENDERERS: readonly TierRenderer[] = [
  ['reference', ReferenceRenderer],
  ['reference', ReferenceCardsRenderer, 'agent'],
  ['reference', ReferenceCardsRenderer, 'workflow'],
  ['action', CreateProjectWithTasksRenderer, 'create_project_with_tasks'],
  ['action', ContextGroomRenderer, 'context_groom'],
  ['action', CommentReplyRenderer, 'comment_reply'],
]

let isRegistered = false

/** An application may register others after the first call. */
export function registerDirectiveTierRenderers(): void {
  if (isRegistered) return
  isRegistered = true
  for (const renderer of TIER_RENDERERS) registerDirectiveRenderer(...renderer)
}
