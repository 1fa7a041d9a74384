import type { Opened } from '../answers'
import type { AppForm, Pointer } from '../pointer'

const DRAWN_KINDS: readonly string[] = ['applet', 'company', 'workspace', 'portal']

type Answer = Pick<Opened, 'page' | 'kind' | 'applet' | 'companySlug' | 'start'> | null | undefined

export function formOf(pointer: Pointer): AppForm {
  return pointer.kind === 'app' ? pointer.form : 'quick'
}

export function builtFormCanDraw(answer: Answer): boolean {
  if (!answer || answer.page || (answer.kind && !DRAWN_KINDS.includes(answer.kind))) return false
  return Boolean(answer.applet || (answer.companySlug && answer.start))
}

/** With no answer known yet the built form is tried, and its window turns to the quick one if it has to. */
export function formToOpen(form: AppForm, answer: Answer): AppForm {
  return answer && !builtFormCanDraw(answer) ? 'quick' : form
}

export function offersOtherForm(form: AppForm, answer: Answer): boolean {
  return form === 'built' || builtFormCanDraw(answer)
}
