import type { OrvekDataTableProps } from '@quendal/data-table/model/settings/table-settings'
import type { ToolbarSettings } from '@quendal/data-table/model/settings/toolbar-settings'
import { ownValue } from '@quendal/kit/own-value'
import { withoutUndefined } from '@quendal/kit/without-undefined'

/** What a table does under this name, wherever its host says nothing else. */
interface TablePreset {
  readonly settings?: Partial<OrvekDataTableProps<never>>
  readonly toolbar?: ToolbarSettings
}

/** No page of ours asks for one yet. */
const PRESETS: Readonly<Record<string, TablePreset>> = {}

/** Fills in what the host left to the preset that it names. */
export function applyTablePreset<Row>(settings: OrvekDataTableProps<Row>, presets = PRESETS): OrvekDataTableProps<Row> {
  const preset = settings.preset === undefined ? undefined : ownValue(presets, settings.preset)
  if (!preset) return settings
  return {
    ...(preset.settings as Partial<OrvekDataTableProps<Row>>),
    ...(withoutUndefined({ ...settings }) as unknown as OrvekDataTableProps<Row>),
    toolbar: { ...preset.toolbar, ...withoutUndefined({ ...settings.toolbar }) },
  }
}
