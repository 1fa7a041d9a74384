import { Button } from '@quendal/design-system/button'
import { DialogDescription, DialogFooter } from '@quendal/design-system/dialog'
import { Label } from '@quendal/design-system/fields/label'
import { useWritingBox, useWritingInput } from '@quendal/design-system/writing-box'
import { isImeKey } from '@quendal/kit/keys'
import type { ChangeEvent, KeyboardEvent } from 'react'
import { DialogFrame } from './dialog-frame'
import { focusFirstField, selectOnFocus } from './form-parts'
import { useValuePrompts, type ValuePromptsAnswers, type ValuePromptsRequest } from './use-value-prompts'

export interface ValuePromptsDialogProps {
  request: ValuePromptsRequest | null | undefined
  open: boolean
  /** Null when the person cancels or closes. */
  onSettle(answers: ValuePromptsAnswers | null): void
}

/** Asks for several named values at once. */
export function ValuePromptsDialog({ request, open, onSettle }: ValuePromptsDialogProps) {
  const prompts = useValuePrompts(request, onSettle, open)
  const [WritingBox, WritingInput] = [useWritingBox(), useWritingInput()]

  function submitOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || isImeKey(event)) return
    event.preventDefault()
    prompts.submit()
  }

  // Without a request there is nothing to ask, and nobody to tell of a closing.
  if (!request) return null
  return (
    <DialogFrame
      size="sm"
      open={open}
      onCloseRequest={prompts.cancel}
      title={request.title}
      description={request.description}
      onOpenAutoFocus={focusFirstField}
    >
      {!request.description && <DialogDescription className="sr-only">{request.title}</DialogDescription>}
      {request.fields.map((field) => {
        const entry = {
          id: `value-prompt-${field.name}`,
          value: prompts.answers[field.name],
          'aria-required': field.required,
          onChange: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) =>
            prompts.setAnswer(field.name, event.target.value),
        }
        return (
          <div key={field.name} className="flex flex-col gap-2">
            <Label htmlFor={entry.id}>
              {field.prompt}
              {field.required && (
                <span aria-hidden className="ms-0.5 text-destructive-ink">
                  *
                </span>
              )}
            </Label>
            {field === prompts.singleField ? (
              <WritingInput {...entry} onFocus={selectOnFocus} onKeyDown={submitOnEnter} />
            ) : (
              <WritingBox {...entry} rows={2} />
            )}
          </div>
        )
      })}
      <DialogFooter>
        <Button type="button" variant="outline" onClick={prompts.cancel}>
          Cancel
        </Button>
        <Button type="button" variant="primary" disabled={prompts.missingRequired} onClick={prompts.submit}>
          {prompts.submitLabel}
        </Button>
      </DialogFooter>
    </DialogFrame>
  )
}
