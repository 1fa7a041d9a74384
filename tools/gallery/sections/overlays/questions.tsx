/*
 * Asks confirm questions from a plain async function that is not a component. The ask function
 * awaits openConfirmDialog and then reports the answer as Yes or No in a toast, while the
 * alternative choice raises a toast of its own through its callback. Both hosts are rendered in
 * the same example as the buttons, and the calls pass them no reference.
 */
import { openConfirmDialog } from '@quendal/design-system/confirm'
import { Button } from '@quendal/design-system/control-button'
import { ClipboardFallbackHost, ConfirmDialogHost } from '@quendal/design-system/dialog-hosts'
import { openClipboardFallback } from '@quendal/kit/clipboard-fallback'
import { toast } from '@quendal/kit/notify'
import { Example } from '../../example'

export const title = 'Questions from anywhere'

async function ask(title: string): Promise<void> {
  const confirmed = await openConfirmDialog({
    title,
    description: 'Its orders stay where they are.',
    confirmLabel: 'Delete',
    variant: 'destructive',
    alternative: { label: 'Archive', onChoose: () => toast.success(`Archived instead: ${title}`) },
  })
  toast.info(`${title} ${confirmed ? 'Yes' : 'No'}`)
}

export default function Questions() {
  return (
    <Example title="One at a time" note="A double click answers one question only.">
      <ConfirmDialogHost />
      <ClipboardFallbackHost />
      <Button
        variant="outline"
        onClick={() => {
          // Nothing awaits between the calls, so one click requests three questions at once, and
          // each toast follows its own answer.
          for (const name of ['north', 'south', 'west']) void ask(`Delete the ${name} store?`)
        }}
      >
        Ask three questions
      </Button>
      <Button variant="outline" onClick={() => void openClipboardFallback('https://example.com/orders/4711')}>
        Copy by hand
      </Button>
    </Example>
  )
}
