/*
 * Shows what the company has placed in the current section, as rows or as an invitation when there
 * is nothing. PlacedPage is the whole page; PlacedItems is only the list, for pages that set it
 * beside other content in their own SectionPage.
 */
import { usePlaced, useViewer } from '@quendal/site'
import type { SiteData } from '../../site-data/site-record/site-data'
import { Row, Rows } from './lists'
import { Invitation, SectionPage } from './page'

interface PlacedPageProps {
  line?: string
  /**
   * Used only for the invitation; rows bring the icons of their items.
   */
  icon: string
  /** What the section will hold. */
  empty: string
}

/** A section with all that the company has placed in it. */
export function PlacedPage({ line, icon, empty }: PlacedPageProps) {
  return (
    <SectionPage line={line}>
      <PlacedItems icon={icon} empty={empty} />
    </SectionPage>
  )
}

export function PlacedItems({ icon, empty }: Pick<PlacedPageProps, 'icon' | 'empty'>) {
  const { items }: SiteData['placed'] = usePlaced()
  // Matters only for an empty section: whoever manages the site gets an extra hint there that
  // visitors don't see.
  const { manages }: SiteData['viewer'] = useViewer()
  if (items.length === 0) {
    return (
      <Invitation icon={icon} line={empty}>
        {manages && (
          <p className="text-muted-foreground text-sm">You run this site: what you place in this section shows here.</p>
        )}
      </Invitation>
    )
  }
  // An item of the kind "form" ends in fixed words, any other in its own kindLabel. The href is
  // the key too, so an item may be placed only once in a section.
  return (
    <Rows>
      {items.map((item) => (
        <Row
          key={item.href}
          icon={item.icon}
          title={item.title}
          line={item.summary}
          end={item.kind === 'form' ? 'Form on the website' : item.kindLabel}
          href={item.href}
        />
      ))}
    </Rows>
  )
}
