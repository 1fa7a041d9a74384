import { globalSlot } from '@quendal/kit/global-slot'

const unsaved = globalSlot('quendal.kit.unsaved-work', () => new Set<object>())

const ask = (event: BeforeUnloadEvent): void => event.preventDefault()

/** While anything of anyone is unsaved, leaving the page asks first. */
export function noteUnsaved(owner: object, isUnsaved: boolean): void {
  if (isUnsaved) unsaved.add(owner)
  else unsaved.delete(owner)
  if (typeof window === 'undefined') return
  if (unsaved.size > 0) window.addEventListener('beforeunload', ask)
  else window.removeEventListener('beforeunload', ask)
}
