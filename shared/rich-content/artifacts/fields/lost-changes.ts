import { toast } from '@quendal/kit/notify'

/** Says that a change wasn't written, and offers it for pasting. */
function tellNotSaved(reason: string, change: string): void {
  // Hardly ever needed, and so no part of what blocks load. It comes now, so that a press can copy at once.
  const copying = import('@quendal/kit/clipboard')
  copying.catch(() => {}) // The press says it.
  toast.error('Not saved', {
    description: reason,
    action: {
      label: 'Copy my change',
      async onClick() {
        await (await copying).copyTextToClipboard(change)
      },
    },
  })
}

export const tellStaleChange = (block: string): void => tellNotSaved('The block changed while you edited', block)

export const tellNotHeld = (value: string): void => tellNotSaved("This block can't hold that value", value)
