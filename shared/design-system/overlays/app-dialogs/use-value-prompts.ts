import { useLayoutEffect, useRef, useState } from 'react'

interface ValuePromptField {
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
  readonly fieldsKey: string | undefined
  readonly open: boolean
  /** A map, since the names come from outside and `__proto__` may be one. */
  readonly typed: ReadonlyMap<string, string>
  readonly answered?: boolean
}

const defaultOf = (field: ValuePromptField) => String(field.defaultValue ?? '')

const fieldsKeyOf = (request: ValuePromptsRequest | null | undefined): string | undefined =>
  JSON.stringify(request?.fields.map((field) => [field.name, field.prompt, Boolean(field.required), defaultOf(field)]))

/** Answers `before` itself when nothing changes: a caller may make its request anew in the very draw that asks. */
function following(before: Asking, isNewRequest: boolean, fieldsKey: Asking['fieldsKey'], open: boolean): Asking {
  if (!isNewRequest) return open === before.open ? before : { ...before, open, answered: false }
  const isSameAsking = open === before.open && !before.answered && fieldsKey === before.fieldsKey
  // An owner that is merely drawn again makes its request anew.
  return isSameAsking && (open || before.typed.size === 0) ? before : { fieldsKey, open, typed: new Map() }
}

/** The answers to a request. They start again with each new request. */
export function useValuePrompts(
  request: ValuePromptsRequest | null | undefined,
  onSettle: (answers: ValuePromptsAnswers | null) => void,
  open = true,
) {
  const fieldsKey = fieldsKeyOf(request)
  const [asking, setAsking] = useState<Asking>({ fieldsKey, open, typed: new Map() })
  const drawnRequest = useRef(request)
  useLayoutEffect(() => {
    drawnRequest.current = request
  })
  const next = following(asking, request !== drawnRequest.current, fieldsKey, open)
  if (next !== asking) setAsking(next)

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
