import { cn } from '@quendal/design-system/cn'
import { TabsList, TabsTrigger } from '@quendal/design-system/control-tabs'
import { Tabs } from 'radix-ui'
import { Children, isValidElement, type ReactNode, useState } from 'react'

interface DirectiveTabsProps {
  id?: string
  /** A list as JSON. */
  'data-labels'?: string
  children?: ReactNode
}

function labelsFrom(json = '[]'): readonly unknown[] {
  try {
    const labels: unknown = JSON.parse(json)
    return Array.isArray(labels) ? labels : []
  } catch {
    // The tabs then have their numbers.
    return []
  }
}

/** All panels stay, so that printing shows them all and what was opened in one is still open. */
export function DirectiveTabs({ id, 'data-labels': json, children }: DirectiveTabsProps) {
  const [chosen, setChosen] = useState(0)
  const panels = Children.toArray(children).filter(isValidElement)
  const labels = labelsFrom(json)
  if (panels.length === 0) return null
  const shown = Math.min(chosen, panels.length - 1)
  return (
    <Tabs.Root
      id={id}
      data-orvek-tabs=""
      className="orvek-tabs my-4"
      value={String(shown)}
      onValueChange={(value) => setChosen(Number(value))}
    >
      <TabsList variant="underline" overflow="scroll" aria-label="Tabs">
        {panels.map((panel, index) => (
          <TabsTrigger key={panel.key} value={String(index)}>
            {typeof labels[index] === 'string' && labels[index] !== '' ? labels[index] : `Tab ${index + 1}`}
          </TabsTrigger>
        ))}
      </TabsList>
      {panels.map((panel, index) => (
        <Tabs.Content
          key={panel.key}
          forceMount
          value={String(index)}
          className={cn('pt-3 outline-none', index !== shown && 'hidden print:block')}
        >
          {panel}
        </Tabs.Content>
      ))}
    </Tabs.Root>
  )
}

export const DirectiveTab = ({ children }: { children?: ReactNode }) => <div>{children}</div>
