import type { ComponentType } from 'react'

/** A file of a group in `sections/`: it exports a `title`, and its component as the default. */
interface SectionModule {
  readonly title: string
  readonly default: ComponentType
}

export interface Section {
  /** The file's name without its ending. */
  readonly id: string
  /** The folder's name. */
  readonly group: string
  readonly title: string
  readonly Component: ComponentType
}

export type WantedSections = (section: Pick<Section, 'id' | 'group'>) => boolean

/** The families of the design system first, each under its own name; a group that is not listed comes last. */
const GROUPS = [
  'base',
  'buttons',
  'forms',
  'menus',
  'overlays',
  'status',
  'content',
  'layout',
  'decks',
  'peek',
  'tap-target',
  'icons',
]

const FILES = import.meta.glob<SectionModule>(['./sections/*/*.tsx', '!**/*.{test,bench}.tsx'])

const placeOf = (group: string) => GROUPS.indexOf(group) + 1 || GROUPS.length + 1

/** The sections that are wanted. One that cannot be loaded fails when it is drawn, and so harms no other. */
export function loadSections(wanted: WantedSections): Promise<Section[]> {
  const files = Object.entries(FILES)
    .map(([path, load]) => {
      const [group = '', file = ''] = path.split('/').slice(-2)
      return { id: file.replace('.tsx', ''), group, load }
    })
    .sort((one, other) => placeOf(one.group) - placeOf(other.group))
  return Promise.all(
    files.filter(wanted).map(({ id, group, load }) =>
      load().then(
        ({ title, default: Component }): Section => ({ id, group, title, Component }),
        (error: unknown): Section => ({
          id,
          group,
          title: id,
          Component: () => {
            throw error
          },
        }),
      ),
    ),
  )
}
