import { clientLazy } from '@quendal/kit/lazy'
import { loadCsvBlock } from '@quendal/rich-content/late-parts'

interface DelimitedTableElementProps {
  'data-source'?: string
  'data-delimiter'?: string
}

const Source = ({ content }: { content: string }) => <pre>{content}</pre>
const CsvBlock = clientLazy(loadCsvBlock, { placeholder: Source, missing: Source })

/** Values between commas or tabs. */
export const DelimitedTableElement = ({
  'data-source': source = '',
  'data-delimiter': delimiter,
}: DelimitedTableElementProps) => <CsvBlock content={source} delimiter={delimiter === 'tab' ? '\t' : ','} />
