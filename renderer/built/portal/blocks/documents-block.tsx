/*
 * Lists a client's files grouped by the record on which they lie, with one head for each record
 * and its files below. DocumentsBlock does the grouping and hands the first file of each group to
 * DocumentHead, which takes the record's words from it. The link and the file list come from the
 * host.
 */
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { cleanTableName, singularOf } from '../../site-model/table-names'
import { portalRecordPath } from '../portal-paths'
import type { ClientDocument } from '../reads/documents'
import { BlockBox, BlockSection, EmptyLine } from './block-frame'
import type { PortalFiles, PortalLink } from './parts'

interface DocumentsBlockProps {
  slug: string
  items: readonly ClientDocument[]
  link: PortalLink
  files: PortalFiles
}

/** A client's files, under the record on which each lies. */
export function DocumentsBlock({ slug, items, link: Link, files: Files }: DocumentsBlockProps) {
  // Groups stand in the order in which their record first appears, and files keep their order
  // within. Items of records A, B, A give two rows: A with two files, then B with one.
  const byRecord = [...Map.groupBy(items, ({ record_id }) => record_id)]
  return (
    <BlockSection data-portal-documents="" title="Your documents" headingId="portal-documents-heading">
      <BlockBox>
        {byRecord.length === 0 ? (
          <EmptyLine>No documents yet.</EmptyLine>
        ) : (
          <ul className="divide-y">
            {byRecord.map(([recordId, files]) => (
              <li key={recordId} data-portal-documents-row={recordId} className="flex flex-col gap-1.5 px-4 py-3">
                <DocumentHead slug={slug} link={Link} file={files[0]} />
                <Files files={files} size="md" />
              </li>
            ))}
          </ul>
        )}
      </BlockBox>
    </BlockSection>
  )
}

interface DocumentHeadProps {
  slug: string
  link: PortalLink
  file: ClientDocument | undefined
}

function DocumentHead({ slug, link: Link, file }: DocumentHeadProps) {
  // A group holds at least one file, so this check only answers the type of files[0], which may be
  // undefined.
  if (!file) return null
  const { own, headline, tableName, record_id } = file
  // The headline of an own file is plain text; any other head links to the record's page and names
  // its table as well.
  if (own) {
    return (
      <p data-portal-documents-own="" className="wrap-anywhere line-clamp-3">
        {headline}
      </p>
    )
  }
  return (
    <Link
      href={portalRecordPath(slug, record_id)}
      className="focus-ring flex min-w-0 items-center gap-3 rounded-sm hover:underline"
    >
      <span className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-2">
        <span className="wrap-anywhere line-clamp-3 min-w-0">{headline}</span>
        <span className="wrap-anywhere min-w-0 text-callout text-muted-foreground">
          {cleanTableName(singularOf(tableName))}
        </span>
      </span>
      <ChevronRightGlyph className="size-4 shrink-0 text-muted-foreground rtl:-scale-x-100" />
    </Link>
  )
}
