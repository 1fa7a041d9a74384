import { useState } from 'react'

export interface ValuePromptField {
  readonly name: string
  readonly prompt: string
  readonly required?: boolean
  readonly defaultValue?: string | number | boolean | null
}

export interface ValuePromptsRequest {
  readonly title: string
  readonly description?: string
  readonly fields: readonly ValuePromptField[]
  readonly submitLabel?: string
}

/** Each field's text, by its name. */
export type ValuePromptsAnswers = Record<string, string>

interface Asking {
  readonly request: ValuePromptsRequest | null | undefined
  readonly open: boolean
  /** A map, since the names come from outside and `__proto__` may be one. */
  readonly typed: ReadonlyMap<string, string>
  readonly answered?: boolean
}

const defaultOf = (field: ValuePromptField) => String(field.defaultValue ?? '')

const fieldsKey = (request: Asking['request']) =>
  JSON.stringify(request?.fields.map((field) => [field.name, field.prompt, Boolean(field.required), defaultOf(field)]))

function following(before: Asking, request: Asking['request'], open: boolean): Asking {
  if (request === before.request) return { ...before, open, answered: false }
  // An owner that is merely drawn again makes its request anew.
  const isSameAsking = open && before.open && !before.answered && fieldsKey(request) === fieldsKey(before.request)
  return { request, open, typed: isSameAsking ? before.typed : new Map() }
}

/** The answers to a request. They start again with each new request. */
export function useValuePrompts(
  request: ValuePromptsRequest | null | undefined,
  onSettle: (answers: ValuePromptsAnswers | null) => void,
  open = true,
) {
  const [asking, setAsking] = useState<Asking>({ request, open, typed: new Map() })
  if (asking.request !== request || asking.open !== open) setAsking(following(asking, request, open))

  const fields = request?.fields ?? []
  const answerOf = (field: ValuePromptField) => asking.typed.get(field.name) ?? defaultOf(field)
  const answers: ValuePromptsAnswers = Object.fromEntries(fields.map((field) => [field.name, answerOf(field)]))
  const missingRequired = fields.some((field) => field.required && !answerOf(field).trim())
  // By the default too, or the field would be swapped under the hand that deletes the last line break.
  const singleField =
    fields.length === 1 ? fields.find((field) => !/[\r\n]/.test(defaultOf(field) + answerOf(field))) : undefined

  function settle(result: ValuePromptsAnswers | null) {
    setAsking((now) => ({ ...now, answered: true }))
    onSettle(result)
  }

  return {
    answers,
    setAnswer: (name: string, text: string) =>
      setAsking((now) => ({ ...now, answered: false, typed: new Map(now.typed).set(name, text) })),
    missingRequired,
    singleField,
    submit(): void {
      if (request && !missingRequired) settle(answers)
    },
    cancel: () => settle(null),
    submitLabel: request?.submitLabel ?? 'Continue',
  }
}
