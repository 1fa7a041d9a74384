import type { ComponentType } from 'react'

/** A file of `sections/`: it exports a `title`, and its component as the default. */
interface SectionModule {
  readonly title: string
  readonly default: ComponentType
}

export interface Section {
  /** The file's name without its ending. */
  readonly id: string
  readonly title: string
  readonly Component: ComponentType
}

const FILES = import.meta.glob<SectionModule>(['./sections/*.tsx', '!**/*.{test,bench}.tsx'])

/** All sections, or the one asked for. One that cannot be loaded fails when it is drawn, and so harms no other. */
export function loadSections(only?: string | null): Promise<Section[]> {
  const files = Object.entries(FILES).map(([path, load]) => ({ id: path.replace(/^.*\/|\.tsx$/g, ''), load }))
  return Promise.all(
    files
      .filter(({ id }) => !only || id === only)
      .map(({ id, load }) =>
        load().then(
          ({ title, default: Component }): Section => ({ id, title, Component }),
          (error: unknown): Section => ({
            id,
            title: id,
            Component: () => {
              throw error
            },
          }),
        ),
      ),
  )
}
