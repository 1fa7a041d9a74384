import { MARKER_WORDS } from '@quendal/data-table/rules/columns/markers'
import { Select } from '@quendal/design-system/control-select'
import { Separator } from '@quendal/design-system/separator'
import { ChoiceFilter } from './choice-filter'
import { DateRangeFilter } from './date-range-filter'
import { EditorSection } from './editor-parts'
import type { FilterEditorProps } from './editor-props'
import { FacetList } from './facet-list'
import { NumberFilter } from './number-filter'
import { TextFilterEditor } from './text-filter'

function YesNoFilter({ value, onChange, marker }: FilterEditorProps) {
  const words = marker && MARKER_WORDS[marker]
  const options = [
    { value: 'all', label: 'All' },
    { value: 'yes', label: words?.onlyLabel ?? 'Yes' },
    { value: 'no', label: words?.notLabel ?? 'No' },
  ]
  return (
    <EditorSection heading="Filter">
      <Select
        aria-label="Yes or no"
        className="w-full"
        value={value?.kind === 'boolean' ? (value.value ? 'yes' : 'no') : 'all'}
        options={options}
        onValueChange={(chosen) =>
          onChange(chosen === 'all' ? undefined : { kind: 'boolean', value: chosen === 'yes' })
        }
      />
    </EditorSection>
  )
}

function KindEditor(props: FilterEditorProps) {
  switch (props.kind) {
    case 'text':
      return <TextFilterEditor {...props} />
    case 'select':
      return <ChoiceFilter {...props} />
    case 'boolean':
      return <YesNoFilter {...props} />
    case 'date':
      return <DateRangeFilter {...props} />
    default:
      return <NumberFilter {...props} />
  }
}

/** Edits the filter of one column, by the kind that suits it and by the values that it holds. */
export function ColumnFilterEditor(props: FilterEditorProps) {
  const { kind, facets, facetsLoading, facetsError } = props
  const hasValues = (facets?.values.length ?? 0) + (facets?.blank ?? 0) > 0
  const hasFacets = Boolean(facetsLoading || facetsError || hasValues)
  const facetsAreAll = kind === 'select' && (facetsLoading || (facets?.values.length ?? 0) > 0)
  return (
    <div className="flex min-w-0 flex-col gap-2">
      {hasFacets && <FacetList {...props} />}
      {hasFacets && !facetsAreAll && <Separator />}
      {!facetsAreAll && <KindEditor {...props} />}
    </div>
  )
}
