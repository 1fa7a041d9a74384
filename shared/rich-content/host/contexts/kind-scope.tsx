// Controls inside the view of a kind are a size smaller than the page's.

import { Card, type CardProps } from '@quendal/design-system/card'
import { Checkbox, type CheckboxProps } from '@quendal/design-system/checkbox'
import { TabsTrigger } from '@quendal/design-system/tabs'
import type { ComponentProps } from 'react'

export const KindScopeCard = (props: CardProps) => <Card size="sm" {...props} />
KindScopeCard.displayName = 'Card'

export const KindScopeCheckbox = (props: CheckboxProps) => <Checkbox size="sm" {...props} />
KindScopeCheckbox.displayName = 'Checkbox'

/** Takes the focus at a click, which WebKit gives to no button. */
function KindScopeTabsTrigger({ onClick, ...props }: ComponentProps<typeof TabsTrigger>) {
  return (
    <TabsTrigger
      {...props}
      onClick={(event) => {
        onClick?.(event)
        const { currentTarget: trigger, defaultPrevented } = event
        if (!defaultPrevented && !trigger.disabled && document.activeElement !== trigger) trigger.focus()
      }}
    />
  )
}
KindScopeTabsTrigger.displayName = 'TabsTrigger'
