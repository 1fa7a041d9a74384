import { clientLazy } from '@quendal/kit/lazy'
import { loadDelimitedTable } from '@quendal/rich-content/late-parts'

interface DelimitedTableElementProps {
  'data-source'?: string
  'data-delimiter'?: string
}

const Source = ({ source }: { source: string }) => <pre>{source}</pre>
const DelimitedTable = clientLazy(loadDelimitedTable, { placeholder: Source, missing: Source })

/** Values between commas or tabs. */
export const DelimitedTableElement = ({
  'data-source': source = '',
  'data-delimiter': delimiter,
}: DelimitedTableElementProps) => <DelimitedTable source={source} delimiter={delimiter === 'tab' ? '\t' : ','} />
