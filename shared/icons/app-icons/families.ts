/** In the order of the whole catalogue. */
export const APP_ICON_FAMILIES = [
  { id: 'intelligence', label: 'Intelligence', description: 'Build, run and grow AI' },
  { id: 'create', label: 'Create', description: 'Make and store things' },
  { id: 'plan', label: 'Plan', description: 'Your desk, time and work' },
  { id: 'connect', label: 'Connect', description: 'Talk with people' },
  { id: 'know', label: 'Know', description: 'Remember and find out' },
  { id: 'grow', label: 'Grow', description: 'Reach customers' },
  { id: 'business', label: 'Business', description: 'Run the company' },
  { id: 'utilities', label: 'Utilities & media', description: 'Everyday tools, kept neutral' },
  { id: 'solutions', label: 'Solutions', description: 'Built for an industry: the ring' },
] as const

export type AppIconFamily = (typeof APP_ICON_FAMILIES)[number]
export type FamilyId = AppIconFamily['id']

/** A feature area. The look code is 3 when its icon has a small drawing, else 1. */
export type FeatureRow = readonly [label: string, family: FamilyId, color: string, lookCode: 1 | 3, nodeOnDark?: string]
