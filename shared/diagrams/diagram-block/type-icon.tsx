/*
 * Both exports read one table by the type's name, so the word and the icon of a diagram come from
 * the same entry, and a type without an entry still gets a header.
 */
import { IconResolver, NO_ICON } from '@quendal/icons/by-name'
import { ownValue } from '@quendal/kit/own-value'

const TYPES = {
  flowchart: { icon: 'git-branch', word: 'Flowchart' },
  mindmap: { icon: 'rainbow', word: 'Mind map' },
  orgchart: { icon: 'users', word: 'Org chart' },
  network: { icon: 'network', word: 'Network' },
  system: { icon: 'server', word: 'System' },
  process: { icon: 'settings', word: 'Process' },
  pedigree: { icon: 'users', word: 'Family tree' },
  timeline: { icon: 'clock', word: 'Timeline' },
  erd: { icon: 'table', word: 'Data model' },
  sequence: { icon: 'arrow-right', word: 'Sequence' },
} as const

/** What the type of a diagram is called in its header. */
export const diagramTypeWord = (type: string): string => ownValue(TYPES, type)?.word ?? 'Diagram'

/**
 * A type outside the table gets the icon of 'network', but the word 'Diagram'.
 */
export const diagramTypeIcon = (type: string) => (
  <IconResolver fallbackIcon={NO_ICON} iconName={ownValue(TYPES, type)?.icon ?? 'network'} className="size-4" />
)
