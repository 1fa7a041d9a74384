import { sayItFailed } from '@quendal/design-system/press/answer'
import { isPromise } from '@quendal/design-system/press/outcome'
import { useState } from 'react'
import { refusalSentence, useOpeningMark } from './form-parts'

export interface TextInputRules {
  open: boolean
  /** The value at each opening. A new one replaces it until the person has typed. */
  defaultValue?: string
  /** A second one-line field, above the main one. */
  leadingField?: { readonly label: string; readonly placeholder?: string; readonly defaultValue?: string }
  /** The owner is working: fields and buttons are locked. */
  busy?: boolean
  /** A text that it answers is shown as the error. */
  validate?(value: string): string | null | undefined | false
  allowEmpty?: boolean
  confirmDisabled?: boolean
  /** A text that it answers, at once or later, is shown as the error. Closing is left to the owner. */
  onConfirm(value: string, leadingValue?: string): unknown
}

interface Values {
  readonly main: string
  readonly leading: string
}

interface Form {
  readonly open: boolean
  readonly typed?: Values
  readonly error?: string
  readonly settling?: boolean
}

/** What is typed into a text dialog, and what becomes of confirming it. */
export function useTextInput(rules: TextInputRules) {
  const { open, leadingField, allowEmpty, confirmDisabled } = rules
  const [form, setForm] = useState<Form>({ open })
  // While it leaves, the dialog still shows what was typed.
  if (form.open !== open) setForm(open ? { open } : { ...form, open, settling: false })
  const change = (next: Partial<Form>) => setForm((now) => ({ ...now, ...next }))
  const markOpening = useOpeningMark(open)

  const values = form.typed ?? { main: rules.defaultValue ?? '', leading: leadingField?.defaultValue ?? '' }
  const value = values.main.trim()
  const locked = Boolean(rules.busy || form.settling)
  const lacksValue = !value && !allowEmpty

  async function confirm(): Promise<void> {
    if (!open || locked || confirmDisabled) return
    const stillLasts = markOpening()
    try {
      const objection = lacksValue ? 'Required' : rules.validate?.(value)
      if (objection) return change({ error: objection })

      let answer = leadingField ? rules.onConfirm(value, values.leading.trim()) : rules.onConfirm(value)
      if (isPromise(answer)) {
        change({ settling: true, error: undefined })
        answer = await answer
      }
      const error = (typeof answer === 'string' && answer.trim()) || undefined
      if (stillLasts()) change({ settling: false, error })
      else if (error) sayItFailed(error)
    } catch (refusal) {
      if (stillLasts()) change({ settling: false, error: refusalSentence(refusal, 'That did not work. Try again.') })
      else sayItFailed(refusal)
    }
  }

  return {
    values,
    error: form.error,
    locked,
    lacksValue,
    confirm: () => void confirm(),
    typeMain: (main: string) => change({ typed: { ...values, main }, error: undefined }),
    typeLeading: (leading: string) => change({ typed: { ...values, leading } }),
  }
}
