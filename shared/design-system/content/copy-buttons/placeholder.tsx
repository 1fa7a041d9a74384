import { copyTrigger } from './copy-trigger'
import type { useCopyEngagement } from './engagement'
import type { CopyControlsSettings } from './settings'

/** Looks like the page's copy button, and costs a long list next to nothing. */
export function CopyPlaceholder({
  settings,
  handlers,
}: {
  settings: CopyControlsSettings
  handlers: ReturnType<typeof useCopyEngagement>['handlers']
}) {
  return copyTrigger(settings, {
    'aria-haspopup': 'dialog',
    'aria-expanded': false,
    'data-state': 'closed',
    'data-orvek-copy-deferred': '',
    ...handlers,
  })
}
