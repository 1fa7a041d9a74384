import { type ChangeEvent, useRef } from 'react'
import { KitButton, type KitButtonProps } from './button'

export interface KitFileButtonProps extends Omit<KitButtonProps, 'onClick'> {
  onFiles(files: File[]): void
  accept?: string
  multiple?: boolean
}

export function KitFileButton({ onFiles, accept, multiple = true, ...props }: KitFileButtonProps) {
  const chooser = useRef<HTMLInputElement>(null)

  function onChange({ currentTarget: input }: ChangeEvent<HTMLInputElement>): void {
    const files = [...(input.files ?? [])]
    // Without this, choosing the same file again would be no change, and nothing would happen.
    input.value = ''
    if (files.length > 0) onFiles(files)
  }

  return (
    <>
      <input
        ref={chooser}
        type="file"
        data-slot="file-button-input"
        tabIndex={-1}
        aria-hidden
        accept={accept}
        multiple={multiple}
        disabled={props.disabled}
        onChange={onChange}
        className="sr-only"
      />
      <KitButton {...props} onClick={() => chooser.current?.click()} />
    </>
  )
}
