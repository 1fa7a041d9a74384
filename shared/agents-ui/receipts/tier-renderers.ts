import { clientLazy } from '@quendal/kit/lazy'
import { registerDirectiveRenderer } from '../directives/renderers'

// Each has a chunk of its own, so that a page with one reference loads no card of a project.
const ReferenceRenderer = clientLazy(async () => (await import('../reference')).ReferenceRenderer)
const ReferenceCardsRenderer = clientLazy(async () => (await import('../reference/cards')).ReferenceCardsRenderer)
const ContextGroomRenderer = clientLazy(async () => (await import('../context-groom')).ContextGroomRenderer)
const CreateProjectWithTasksRenderer = clientLazy(
  async () => (await import('../create-project-with-tasks')).CreateProjectWithTasksRenderer,
)
const CommentReplyRenderer = clientLazy(async () => (await import('../comment-reply')).CommentReplyRenderer)

/** Loads them all ahead of use. */
export const preloadTierRenderers = () =>
  Promise.all(
    [
      ReferenceRenderer,
      ReferenceCardsRenderer,
      ContextGroomRenderer,
      CreateProjectWithTasksRenderer,
      CommentReplyRenderer,
    ].map((renderer) => renderer.preload()),
  )

let isRegistered = false

/** The package's own renderers. An application may register others after the first call. */
export function registerDirectiveTierRenderers(): void {
  if (isRegistered) return
  isRegistered = true
  registerDirectiveRenderer('reference', ReferenceRenderer)
  registerDirectiveRenderer('reference', ReferenceCardsRenderer, 'agent')
  registerDirectiveRenderer('reference', ReferenceCardsRenderer, 'workflow')
  registerDirectiveRenderer('action', CreateProjectWithTasksRenderer, 'create_project_with_tasks')
  registerDirectiveRenderer('action', ContextGroomRenderer, 'context_groom')
  registerDirectiveRenderer('action', CommentReplyRenderer, 'comment_reply')
}
