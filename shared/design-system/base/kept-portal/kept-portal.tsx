import { Component, type ReactNode, useEffect, useInsertionEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { moveKept } from './move-kept'

type Container = Element | DocumentFragment | null | undefined

/**
 * An element of its own that follows the container. It is there from the first container on, and stays where it is
 * while there is none.
 */
export function useKeptElement(container: Container): HTMLElement | undefined {
  const [element, setElement] = useState<HTMLElement>()
  if (container && !element) {
    const created = document.createElement('div')
    // It takes no part in the layout of its container.
    created.style.display = 'contents'
    setElement(created)
  }
  // With the changes to the page, so that what is drawn inside can take the keyboard at once.
  useInsertionEffect(() => {
    if (container && element) moveKept(element, container)
  })
  useEffect(() => () => removeEmpty(element), [element])
  return element
}

/** React has taken its content away by then. When it only runs its effects again, the content is still there. */
function removeEmpty(element: Element | undefined): void {
  if (element?.hasChildNodes() === false) element.remove()
}

/** Runs before React changes the page. Only a class can. */
class BeforeEachChange extends Component<{ run(): void }> {
  override getSnapshotBeforeUpdate(): null {
    this.props.run()
    return null
  }

  /** React asks for it wherever there is a snapshot. */
  override componentDidUpdate(): void {}

  override render(): null {
    return null
  }
}

export interface KeptPortalProps {
  /** Where the content is drawn. A change moves it there as it is. */
  container: Container
  children?: ReactNode
}

/** A portal whose container may change: a plain one would build its content anew. Use it to show a part full screen. */
export function KeptPortal({ container, children }: KeptPortalProps): ReactNode {
  const element = useKeptElement(container)
  if (!element) return null
  // The same change may take the old container away, and what lies in it would lose its scroll positions.
  const leaveInTime = () => container && moveKept(element, container)
  return (
    <>
      <BeforeEachChange run={leaveInTime} />
      {createPortal(children, element)}
    </>
  )
}
