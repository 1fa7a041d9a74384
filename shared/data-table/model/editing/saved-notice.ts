import { toast } from '@quendal/kit/notify'

/** So that the notices of quick changes don't pile up. */
const NOTICE = 'orvek-table-saved'
/** Longer than between one value and the next, where somebody types many. */
const PAUSE_MS = 1000

/** Tells that changes are saved, and never lies over a cell that is being typed in. */
export function createSavedNotice() {
  let title: string | undefined
  let editors = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function tellAfter(wait: number) {
    clearTimeout(timer)
    if (title === undefined || editors > 0) return
    timer = setTimeout(() => {
      toast.success(title, { id: NOTICE })
      title = undefined
    }, wait)
  }
  return {
    /** What saves itself is told once the person pauses, and a press on "Save" is answered at once. */
    tell(saved: string, isAutomatic: boolean) {
      title = saved
      tellAfter(isAutomatic ? PAUSE_MS : 0)
    },
    /** The answered function notes that the editor has closed. */
    noteOpened() {
      editors += 1
      clearTimeout(timer)
      toast.dismiss(NOTICE)
      return () => {
        editors -= 1
        tellAfter(PAUSE_MS)
      }
    },
  }
}
