import { accentStyle } from '@quendal/design-system/accents'
import { cn } from '@quendal/design-system/cn'
import { IconResolver, NO_ICON } from '@quendal/icons/by-name'
import { type DiagramSpec, nodeLookDefaults } from '@quendal/rich-content/figures/diagram-spec'
import type { ReactNode } from 'react'
import { toneOfNodeType } from './elements/tones'

/** The kinds of boxes that have a look of their own, in the order of the legend. */
const NODE_KINDS = [
  ['start', 'Start'],
  ['end', 'End'],
  ['decision', 'Decision'],
  ['process', 'Process'],
  ['data', 'Data'],
  ['user', 'User'],
  ['system', 'System'],
  ['api', 'API'],
  ['compute', 'Compute'],
  ['storage', 'Storage'],
  ['event', 'Event'],
  ['entity', 'Entity'],
  ['gateway', 'Gateway'],
] as const

/** The kinds that the diagram's boxes have, as far as they say something. */
function legendKinds({ nodes }: Pick<DiagramSpec, 'nodes'>) {
  const present = new Set(nodes.filter(({ isGroup }) => !isGroup).map(({ nodeType }) => nodeType))
  return NODE_KINDS.filter(([type]) => present.has(type))
}

const SYMBOL = 'size-3.5 border-2 border-foreground/70'
const PERSON_SYMBOLS: readonly (readonly [string, ReactNode])[] = [
  ['Male', <span key="" className={cn(SYMBOL, 'rounded-xs')} />],
  ['Female', <span key="" className={cn(SYMBOL, 'rounded-full')} />],
  ['Unknown', <span key="" className={cn(SYMBOL, 'rotate-45 scale-80 rounded-xs')} />],
  ['Affected', <span key="" className={cn(SYMBOL, 'rounded-xs bg-foreground/70')} />],
  [
    'Deceased',
    <span key="" className={cn(SYMBOL, 'relative rounded-xs')}>
      <span className="absolute top-1 -left-1 h-0.5 w-4.5 -rotate-45 bg-foreground" />
    </span>,
  ],
  [
    'Proband',
    <span key="" className="rounded-sm bg-foreground/80 px-1 font-bold text-background text-caption">
      P
    </span>,
  ],
]

/** What the looks of the boxes mean. Nothing where they say no more than their words. */
export function DiagramLegend({ diagram }: { readonly diagram: DiagramSpec }) {
  if (diagram.type === 'orgchart') return null
  if (diagram.type === 'pedigree') {
    return (
      <Legend>
        {PERSON_SYMBOLS.map(([label, symbol]) => (
          <li key={label} className="flex items-center gap-1.5 text-footnote">
            <span aria-hidden className="grid place-items-center">
              {symbol}
            </span>
            {label}
          </li>
        ))}
      </Legend>
    )
  }
  const kinds = diagram.renderHints.showLegend === false ? [] : legendKinds(diagram)
  if (kinds.length === 0) return null
  return (
    <Legend>
      {kinds.map(([type, label]) => {
        const { style, ...accent } = accentStyle({ id: toneOfNodeType(type) ?? 'slate' })
        return (
          <li
            key={type}
            className="flex items-center gap-1.5 rounded-md bg-primary/10 px-2 py-0.5 text-footnote text-primary-ink"
            style={style}
            {...accent}
          >
            <span aria-hidden>
              <IconResolver
                fallbackIcon={NO_ICON}
                iconName={nodeLookDefaults({ diagramType: '', nodeType: type }).icon}
                className="size-3.5"
              />
            </span>
            {label}
          </li>
        )
      })}
    </Legend>
  )
}

const Legend = ({ children }: { readonly children: ReactNode }) => (
  <ul aria-label="Legend" className="mt-2 flex flex-wrap gap-x-3 gap-y-1.5 rounded-lg border bg-card px-3 py-2">
    {children}
  </ul>
)
