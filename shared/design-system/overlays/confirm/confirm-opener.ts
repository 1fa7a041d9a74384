import { createKitOpener, type OpenOptions } from '@quendal/kit/opener'
import type { ReactNode } from 'react'

export interface ConfirmRequest {
  readonly title: ReactNode
  readonly description?: ReactNode
  /** Stands below the description, which is read out as a whole. */
  readonly content?: ReactNode
  readonly confirmLabel?: string
  readonly cancelLabel?: string
  /** "destructive" for a deletion. */
  readonly variant?: 'default' | 'destructive'
  /** The question shows at once, and can be answered with yes once this has settled, one way or the other. */
  readonly ready?: PromiseLike<unknown>
  /** Somebody other than the person may choose its moment. Presses that were meant for what lay there before are no yes. */
  readonly unexpected?: boolean
  /** Enter says yes, for what the person has just pressed for and can read at a glance. */
  readonly confirmFocused?: boolean
  /** Once it is aborted, the question goes, and is answered with no. */
  readonly withdrawn?: AbortSignal
  /** A third way out. The question itself is then answered with no. */
  readonly alternative?: { readonly label: string; onChoose(): unknown }
}

export const confirmOpener = /* @__PURE__ */ createKitOpener<ConfirmRequest, boolean>(
  'quendal.kit.confirm-opener-state',
  {
    hostHint: '<ConfirmDialogHost /> from @quendal/design-system',
  },
)

/** Asks the person through the page's confirm dialog host; true when they confirm. Without a host it waits for one. */
export function openConfirmDialog(request: ConfirmRequest, options?: OpenOptions<boolean>): Promise<boolean> {
  return confirmOpener.open(request, options)
}
