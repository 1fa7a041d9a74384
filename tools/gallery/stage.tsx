/*
 * Draws the gallery's page: each given section under its title, with one print view host and one
 * notice host after them all. The app is marked as booted in an effect, so only once the stage has
 * mounted. Each section has its own boundary, so one that throws leaves the others standing.
 */
import { NoticeHost } from '@quendal/design-system/notice-cards'
import { markAppBooted } from '@quendal/kit/chunk-loading'
import { PrintViewHost } from '@quendal/print/view'
import { Component, type ReactNode, useEffect } from 'react'
import type { Section } from './section-list'

class SectionBoundary extends Component<{ children: ReactNode }, { failure?: string }> {
  override state: { failure?: string } = {}

  /**
   * React calls this when something below throws while rendering, not for errors in event
   * handlers. Nothing clears the failure later, so it stays until the boundary mounts anew.
   * `checkSections` finds it by `data-section-failure`.
   */
  static getDerivedStateFromError(error: unknown) {
    return { failure: String(error) }
  }

  override render() {
    if (!this.state.failure) return this.props.children
    return (
      <p role="alert" data-section-failure="" className="text-destructive-ink">
        {this.state.failure}
      </p>
    )
  }
}

export function Stage({ sections }: { sections: readonly Section[] }) {
  useEffect(markAppBooted, [])
  return (
    <main data-stage="" className="mx-auto flex max-w-wide flex-col gap-14 p-4 sm:p-8">
      <h1 className="sr-only">Kit</h1>
      {sections.map(({ id, title, Component }) => (
        <section key={id} className="flex min-w-0 flex-col gap-6">
          <h2 className="text-title-2">{title}</h2>
          <SectionBoundary>
            <Component />
          </SectionBoundary>
        </section>
      ))}
      <PrintViewHost />
      <NoticeHost />
    </main>
  )
}
