/*
 * Plays an application that resolves references, with answers worked out from the id and doors
 * that show a toast where a real one would navigate. The ids 'loading' and 'missing' give these
 * statuses, 'archived' counts as trashed, and other ids are ready.
 */
import type { ReferenceDoor, ReferenceLabel } from '@quendal/agents-ui/host'
import { toast } from '@quendal/kit/notify'
import type { AppBindings } from '@quendal/rich-content/blocks/app-bindings/app-record'

const STATUS: Readonly<Record<string, ReferenceLabel['status']>> = { loading: 'loading', missing: 'missing' }

/** An application that knows what references name, by ids that say how each thing does. */
export const PRETEND_APP: Partial<AppBindings> = {
  useResolvedReferenceLabel: ({ id, label }, type) => ({
    display: `${label ?? type}\nIt prints labels, counts shelves\nand answers questions about the move.`,
    status: STATUS[String(id)] ?? 'ready',
  }),
  // Without an id nothing can be opened. Id 2 can be, but has no address, so only activate is left
  // for it.
  useReferenceDoor: (_type, { id = '' }, name): ReferenceDoor => ({
    canOpen: id !== '',
    title: `Open ${name}`,
    primaryHref: id === '2' ? null : `#${id}`,
    activate: () => toast.message(`${name} would open here.`),
    newTabHref: id === '2' ? null : `#${id}`,
    peek: null,
    trashed: id === 'archived',
  }),
  useRemarkByHandle: () => ({
    record: { token: 'project', id: '1', title: 'Warehouse move' },
    commentId: '2',
    body: 'Do the beams leave enough room above the new shelves?',
  }),
  // The outer call is the hook, made while drawing; the toast waits for the inner one.
  useAppNavigate: () => (href) => toast.message(`The application would go to ${href}.`),
  useOpenTaskEditor: () => () => toast.message('The task would open here.'),
  useOpenCommentThread: () => () => toast.message('The thread would open here.'),
  webHref: (path) => `#${path}`,
}
