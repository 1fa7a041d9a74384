import { Button } from '@quendal/design-system/control-button'
import { DialogFooter } from '@quendal/design-system/dialog'
import { useId } from 'react'

interface ImportFooterProps {
  /** Of the button that begins the import. */
  label: string
  disabled: boolean
  onImport(): void
  onCancel(): void
}

/**
 * An answer is the person's own, and what is imported of it lies where all of the organization look. It says so beside the button,
 * where it stays in sight under a long list.
 */
export function ImportFooter({ label, disabled, onImport, onCancel }: ImportFooterProps) {
  const id = useId()
  return (
    <DialogFooter>
      <p id={id} className="text-callout text-muted-foreground sm:me-auto sm:self-center">
        Colleagues can read what you import.
      </p>
      <Button variant="outline" onClick={onCancel}>
        Cancel
      </Button>
      <Button variant="primary" disabled={disabled} aria-describedby={id} onClick={onImport}>
        {label}
      </Button>
    </DialogFooter>
  )
}
