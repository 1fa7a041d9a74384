/*
 * Draws the contents box of a document from the headings that stand in the page. After mounting,
 * it collects them below the document root and does so again whenever nodes are added or removed
 * there. If the page shows more headings than the box's own text counted, the collected list
 * replaces the children it was given; otherwise the children stay.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { docRootOf } from '../../prose/anchor-targets'
import { MarkdownAnchor } from '../../prose/markdown-anchor'
import type { TocEntry } from '../table-of-contents'

const HEADINGS = 'h1[id], h2[id], h3[id], h4[id]'
const ELSEWHERE = '[data-orvek-toc], [data-wiki-embed]'

/** A heading's words, without the link to itself. */
export function headingText(heading: Element): string {
  // Works on a copy, as taking the anchors out of the heading itself would remove them from the
  // page.
  const copy = heading.cloneNode(true) as Element
  for (const anchor of copy.querySelectorAll('[data-heading-anchor]')) anchor.remove()
  return copy.textContent.trim()
}

/** The headings that the page shows, also those of other pieces of the same document. */
function liveHeadings(root: Element): TocEntry[] {
  return [...root.querySelectorAll(HEADINGS)]
    .filter((heading) => !heading.classList.contains('sr-only') && !heading.closest(ELSEWHERE))
    .map((heading) => ({ id: heading.id, depth: Number(heading.tagName.slice(1)), text: headingText(heading) }))
}

const isSame = (one: readonly TocEntry[], other: readonly TocEntry[]) =>
  one.length === other.length &&
  one.every(({ id, text }, index) => id === other[index]?.id && text === other[index].text)

const INDENTS = ['ps-0', 'ps-4', 'ps-8', 'ps-12']

function FlatList({ headings }: { headings: readonly TocEntry[] }) {
  // The shallowest heading sets the left edge: with h2 and h4 the base is 2, so they get ps-0 and
  // ps-8. Depths run from 1 to 4, so the difference stays within the four indents.
  const base = Math.min(...headings.map(({ depth }) => depth))
  return (
    <ol className="orvek-toc-list">
      {headings.map(({ id, depth, text }) => (
        <li key={id} className={INDENTS[depth - base]}>
          <MarkdownAnchor href={`#${id}`}>{text}</MarkdownAnchor>
        </li>
      ))}
    </ol>
  )
}

interface TableOfContentsProps {
  'data-toc-count'?: string | number
  children?: ReactNode
}

export function TableOfContents({ 'data-toc-count': count = 0, children }: TableOfContentsProps) {
  const ref = useRef<HTMLElement>(null)
  const [headings, setHeadings] = useState<readonly TocEntry[]>([])
  useEffect(() => {
    const root = docRootOf(ref.current)
    if (!root) return
    const list = () => {
      const found = liveHeadings(root)
      // Drawing the list changes nodes below the observed root and so calls this again. Handing
      // back the old array lets React skip the redraw, which ends that circle.
      setHeadings((before) => (isSame(before, found) ? before : found))
    }
    list()
    const changes = new MutationObserver(list)
    changes.observe(root, { childList: true, subtree: true })
    return () => changes.disconnect()
  }, [])

  // Until the effect has run, headings is empty and the children show. With a count of 2, a third
  // heading in the page switches to the flat list.
  const ownCount = Number(count)
  return (
    <nav
      ref={ref}
      aria-label="Contents"
      data-orvek-toc=""
      data-content-chrome=""
      className="orvek-toc my-4 rounded-lg border border-border px-4 py-3 text-sm"
    >
      <div className="mb-1 font-medium">Contents</div>
      {headings.length > ownCount && <FlatList headings={headings} />}
      {headings.length <= ownCount && (ownCount > 0 ? children : 'This document has no headings yet.')}
    </nav>
  )
}
