/*
 * Lists a person's documents in three parts: those to sign, files, and uploads from their records.
 * A part without entries is left out with its heading, and an invitation stands in when all three
 * are empty.
 */
import { useMine } from '@quendal/site'
import type { SiteData } from '../site-data/site-record/site-data'
import { Row, Rows } from './pieces/lists'
import { Invitation, Part, SectionPage } from './pieces/page'

export default function PortalDocuments() {
  // Files and uploads are matched by href, not by name. With files at /a and /b and uploads at /b
  // and /c, the last part lists only /c, while two documents of the same name at different
  // addresses both stay.
  const mine: SiteData['mine'] = useMine()
  // The company shares some of the files that lie on the person's records. Each is named once.
  const others = mine.uploads.filter((upload) => !mine.files.some((file) => file.href === upload.href))
  // The sum at the end counts the filtered uploads, which is enough: an upload is dropped only
  // when a file has the same address, and then the files are not empty.
  return (
    <SectionPage line="Your documents, and what we ask you to sign.">
      {mine.signatures.length > 0 && (
        <Part title="To sign">
          <Rows>
            {mine.signatures.map((signature) => (
              <Row
                key={signature.title}
                icon="clipboard-check"
                title={signature.title}
                end={signature.status}
                href={signature.href}
              />
            ))}
          </Rows>
        </Part>
      )}
      {mine.files.length > 0 && (
        <Part title="Files">
          <Rows>
            {mine.files.map((file) => (
              <Row key={file.href} icon="file-text" title={file.name} href={file.href} />
            ))}
          </Rows>
        </Part>
      )}
      {others.length > 0 && (
        <Part title="On your records">
          <Rows>
            {others.map((upload) => (
              <Row key={upload.href} icon="file-text" title={upload.name} line={upload.on} href={upload.href} />
            ))}
          </Rows>
        </Part>
      )}
      {mine.signatures.length + mine.files.length + others.length === 0 && (
        <Invitation icon="file-text" line="No document yet. What we share with you, or you with us, stays here." />
      )}
    </SectionPage>
  )
}
