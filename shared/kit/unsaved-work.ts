import { globalSlot } from '@quendal/kit/global-slot'

const unsaved = globalSlot('quendal.kit.unsaved-work', () => new Set<object>())

const ask = (event: BeforeUnloadEvent): void => event.preventDefault()

/** While anything of anyone is unsaved, leaving the page asks first, and the document says since when, as `data-unsaved-since`. */
export function noteUnsaved(owner: object, isUnsaved: boolean): void {
  if (isUnsaved) unsaved.add(owner)
  else unsaved.delete(owner)
  if (typeof window === 'undefined') return
  const { dataset } = document.documentElement
  if (unsaved.size > 0) {
    window.addEventListener('beforeunload', ask)
    dataset.unsavedSince ??= `${Date.now()}`
  } else {
    window.removeEventListener('beforeunload', ask)
    delete dataset.unsavedSince
  }
}
