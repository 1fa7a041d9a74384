import type { AppForm, Pointer } from '../pointer'
import type { Opened } from '../published-apps'

const DRAWN_KINDS: readonly string[] = ['applet', 'company', 'workspace', 'portal']

type Published = Pick<Opened, 'page' | 'kind' | 'applet' | 'companySlug' | 'start'> | null | undefined

export function formOf(pointer: Pointer): AppForm {
  return pointer.kind === 'app' ? pointer.form : 'quick'
}

export function builtFormCanDraw(published: Published): boolean {
  if (!published || published.page || (published.kind && !DRAWN_KINDS.includes(published.kind))) return false
  return Boolean(published.applet || (published.companySlug && published.start))
}

/**
 * The form in which the app can really open. While it is not known how the app is published, the built form is tried.
 */
export function formToOpen(form: AppForm, published: Published): AppForm {
  return published && !builtFormCanDraw(published) ? 'quick' : form
}

export function offersOtherForm(form: AppForm, published: Published): boolean {
  return form === 'built' || builtFormCanDraw(published)
}
