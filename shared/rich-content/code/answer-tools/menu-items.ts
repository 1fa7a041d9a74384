/*
 * Turns the registered actions into menu rows for one code block. It packs the block into a
 * context under metadata.codeBlock, makes sure that the built-in rows are registered, then
 * filters, sorts and maps the registry's list. Labels and visibility are settled while the list is
 * built, but an action runs with that same context when its row is pressed.
 */
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { registerCodeBlockActions } from './code-block-actions'
import type { CodeBlockEntry } from './code-block-entry'
import { listRichDocumentActions, type RichDocumentAction, type RichDocumentActionContext } from './registry'

interface HostValues {
  readonly dispatch?: (action: unknown) => unknown
  readonly getState?: () => unknown
  readonly organizationId?: string | null
}

export function codeBlockRegistryMenuItems(
  codeBlock: CodeBlockEntry,
  isAuthenticated: boolean,
  { dispatch = (action) => action, getState = () => ({}), organizationId = null }: HostValues = {},
): MenuItem[] {
  const context: RichDocumentActionContext = {
    content: codeBlock.code,
    source: { type: 'raw' },
    metadata: { codeBlock },
    dispatch,
    getState,
    organizationId,
    isAuthenticated,
    isAdmin: false,
    isCreator: false,
    surfaceKey: null,
    onClose: () => {},
    instanceKey: (id) => `${id}-code-block`,
    sourceAdapter: { instanceKeyPrefix: () => 'code-block' },
  }
  // Comes before the listing, which would otherwise miss the built-in rows at the first call.
  registerCodeBlockActions()
  return listRichDocumentActions()
    .filter(({ id, requiresAuth }) => id.startsWith('code-block-') && (isAuthenticated || !requiresAuth))
    .filter((action) => isVisible(action, context))
    .toSorted(({ order: one = 0 }, { order: other = 0 }) => one - other)
    .map(({ id, label, icon, iconColor, run }) => ({
      key: id,
      label: typeof label === 'function' ? label(context) : label,
      icon,
      iconColor,
      category: 'Answer tools',
      showToast: false,
      action: () => runLater(id, () => run(context)),
    }))
}

function isVisible({ id, visible }: RichDocumentAction, context: RichDocumentActionContext): boolean {
  try {
    // A row without a check is shown; one whose check throws is left out, so that it can't take
    // the whole menu down.
    return visible?.(context) ?? true
  } catch (failure) {
    console.error(`[rich-document] action "${id}" visible() threw; the row is absent`, failure)
    return false
  }
}

/** The menu closes first. */
async function runLater(id: string, run: () => unknown): Promise<void> {
  try {
    // A throw inside then becomes a rejection, so synchronous and asynchronous failures both end
    // in the log below.
    await Promise.resolve().then(run)
  } catch (failure) {
    console.error(`[code-block] action ${id} threw`, failure)
  }
}
