import { ArchivedDisclosure } from '@quendal/design-system/organization-mark/archived-disclosure'
import type { ReactNode } from 'react'

interface ArchivedSectionProps {
  count: number
  open: boolean
  onOpenChange(open: boolean): void
  label?: string
  /** The list of archived rows, which is drawn only while the section is open. */
  children?: ReactNode
}

/** What was put away of a list, at the list's end. Without anything there, it takes no room. */
export function ArchivedSection({ children, ...props }: ArchivedSectionProps) {
  if (props.count === 0 && !props.open) return null
  return (
    <div className="min-w-0 border-t pt-2">
      {/* It stays when its last row is brought back: whoever did that by keyboard is still in it. */}
      <ArchivedDisclosure {...props} keepWhileOpen>
        {children}
      </ArchivedDisclosure>
    </div>
  )
}
