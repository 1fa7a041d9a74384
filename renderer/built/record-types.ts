// The list of record types is long and few pages need it at once, so both of its readers load it when they first ask.
import { bindRecordTypes } from '@quendal/data/changes/record-types'
import { lazyModule } from '@quendal/data/lazy'
import { setRecordTypeIcons } from '@quendal/icons/built/record-type-icon'

const catalogue = lazyModule(() => import('@quendal/records/record-types'))

export function offerRecordTypes(): void {
  bindRecordTypes({
    recordTypeForTable: async (schema, table) => (await catalogue.load()).recordTypeForTable(schema, table),
    archivedKindOf: (type) => catalogue.loaded?.archivedKindOf(type),
  })
  setRecordTypeIcons(async () => (await import('@quendal/records-ui/record-type-glyph')).recordTypeGlyph)
}
