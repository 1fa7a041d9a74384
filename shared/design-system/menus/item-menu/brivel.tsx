import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import type { TableRowBrivel } from '@quendal/design-system/table-contexts'
import { BrivelGlyph } from '@quendal/icons/glyphs'
import { useEffect, useRef } from 'react'
import type { SubmenuItem } from './entries'

export const ROW_BRIVEL_LABEL = 'Copy and export'

/** The row draws the panel from elsewhere in React's tree, so to Radix it lies outside the menu. */
export const isInBrivelPanel = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest('[data-canonical-brivel-submenu]') !== null

export function keepOpenForBrivel(event: Event): void {
  if (isInBrivelPanel(event.target)) event.preventDefault()
}

interface MountProps {
  brivel: TableRowBrivel
  close(): void
  restoreFocus(): void
}

function BrivelMenuMount(props: MountProps) {
  const element = useRef<HTMLDivElement>(null)
  const latest = useLatestRef(props)
  // Another one when the page's controls have come, which may be after the menu has opened.
  const { mountMenu } = props.brivel
  useEffect(() => {
    mountMenu(
      element.current,
      () => latest.current.close(),
      () => latest.current.restoreFocus(),
    )
    return () => mountMenu(null)
  }, [latest, mountMenu])
  return (
    // biome-ignore lint/a11y/useSemanticElements: the options are no form's fields.
    <div
      ref={element}
      role="group"
      data-canonical-brivel-submenu=""
      aria-label="Brivel output options"
      onKeyDown={(event) => event.key === 'Tab' && event.stopPropagation()}
    />
  )
}

export const brivelEntry = (brivel: TableRowBrivel, restoreFocus: () => void): SubmenuItem => ({
  kind: 'submenu',
  id: 'brivel',
  label: ROW_BRIVEL_LABEL,
  icon: BrivelGlyph,
  disabled: brivel.copy.disabled,
  sections: [],
  renderContent: (close) => <BrivelMenuMount brivel={brivel} close={close} restoreFocus={restoreFocus} />,
})
