const OPEN_EVENT = 'overflow-toolbar:open'

interface OpenRequest {
  readonly id: string
  opened: boolean
}

const TOOLBARS = '[data-overflow-toolbar]'

/** Opens the menu of the toolbar, at or under that element, in which the action is folded. Answers whether there was one. */
export function openToolbarAction(root: Element, id: string): boolean {
  const request: OpenRequest = { id, opened: false }
  const toolbars = [...(root.matches(TOOLBARS) ? [root] : []), ...root.querySelectorAll(TOOLBARS)]
  return toolbars.some((toolbar) => {
    toolbar.dispatchEvent(new CustomEvent(OPEN_EVENT, { detail: request }))
    return request.opened
  })
}

export function listenForOpenRequests(toolbar: Element, hear: (request: OpenRequest) => void): () => void {
  const listener = (event: Event) => hear((event as CustomEvent<OpenRequest>).detail)
  toolbar.addEventListener(OPEN_EVENT, listener)
  return () => toolbar.removeEventListener(OPEN_EVENT, listener)
}
