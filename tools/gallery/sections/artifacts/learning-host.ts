import type { AppFunctions } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { artifactBlockChipsSlot } from '@quendal/rich-content/blocks/claims/artifact-block-state'

const QUAY = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600"><defs><linearGradient id="s" x2="0" y2="1"><stop stop-color="#1e3a5f"/><stop offset="1" stop-color="#f0a868"/></linearGradient></defs><path fill="url(#s)" d="M0 0h800v360H0z"/><path fill="#15304d" d="M0 360h800v240H0z"/><circle cx="560" cy="330" r="46" fill="#ffd9a0"/><path fill="#0b1c30" d="M90 372h300l-36 60H130zM230 140h8v232h-8zM246 160l110 196H246z"/></svg>`

/** What slides and worked problems ask of the application around. */
export const LEARNING_HOST = {
  resolveSlideImage: async () => ({
    url: `data:image/svg+xml,${encodeURIComponent(QUAY)}`,
    credit: 'Ada Northwind',
    creditUrl: 'https://photos.example/ada',
  }),
  useMathLessonsHref: () => '#lessons',
  useCanvasOpenGuard: () => ({ isCanvasAvailable: true, ensureCanvasReachable: () => true }),
} satisfies Partial<AppFunctions>

/** Takes submitted answers, as a page does that adds them to the person's next message. */
export function takeSubmittedAnswers(): () => void {
  const slot = artifactBlockChipsSlot()
  slot.sink = ({ row, options }) => {
    const { remark } = options
    const { state } = row as { state?: unknown }
    return typeof remark === 'function' && state ? remark(state) : undefined
  }
  return () => {
    slot.sink = null
  }
}
