import { sharedContext } from '@quendal/kit/shared-context'
import { type MouseEvent, use } from 'react'

/** Whether a link is around. Nothing in it may be a link itself, and a press on a picture belongs to the link. */
export const InLinkContext = sharedContext('@quendal/rich-content/in-link', false)

/** Keeps the press on a button from the link around it. */
export function useKeepFromLink(): (event: MouseEvent) => void {
  const isInLink = use(InLinkContext)
  return (event) => {
    if (!isInLink) return
    event.preventDefault()
    event.stopPropagation()
  }
}
