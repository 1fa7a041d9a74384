/** A print format. */
export interface PrintVariant {
  readonly id: string
  readonly label: string
  readonly description: string
}

interface CommonSetting {
  readonly id: string
  readonly label: string
  readonly description?: string
  /** The formats that it belongs to; without it, all. */
  readonly appliesTo?: readonly string[]
}

export interface BooleanSetting extends CommonSetting {
  readonly type: 'boolean'
  readonly defaultValue: boolean
}

/** From one whole number to another, each kept under an id of its own. 0 is not set. */
export interface RangeSetting extends CommonSetting {
  readonly type: 'range'
  readonly fromId: string
  readonly toId: string
  readonly defaultFrom: number
  readonly defaultTo: number
  readonly min?: number
  readonly fromPlaceholder?: string
  readonly toPlaceholder?: string
}

export interface NumberSetting extends CommonSetting {
  readonly type: 'number'
  readonly defaultValue: number
  readonly min?: number
  readonly max?: number
}

export interface SelectSetting extends CommonSetting {
  readonly type: 'select'
  readonly defaultValue: string
  readonly options: readonly { readonly value: string; readonly label: string }[]
}

export type PrintSetting = BooleanSetting | RangeSetting | NumberSetting | SelectSetting

export type SettingValue = boolean | number | string
export type SettingValues = Readonly<Record<string, SettingValue>>

/** Markup for a larger print page, and the styles that it needs there. */
export interface PrintHtml {
  readonly html: string
  readonly css?: string
}

/** How something that can be printed presents itself to the print options. */
export interface Printer<Data = unknown, Result = unknown> {
  /** The title of the print options. */
  readonly label: string
  /** The first one is chosen when the options open. */
  readonly variants: readonly PrintVariant[]
  readonly settings?: readonly PrintSetting[]
  /** Without a format or settings it takes its own. */
  print(data: Data, variantId?: string, settings?: SettingValues): Promise<Result> | Result
  toPrintHtml?(data: Data, variantId?: string): Promise<PrintHtml | undefined> | PrintHtml | undefined
}

type HasSettings = Pick<Printer, 'settings'>

export const settingsForVariant = ({ settings = [] }: HasSettings, variantId: string): readonly PrintSetting[] =>
  settings.filter(({ appliesTo }) => !appliesTo || appliesTo.includes(variantId))

function defaultsOf(setting: PrintSetting): SettingValues {
  switch (setting.type) {
    case 'range':
      return { [setting.fromId]: setting.defaultFrom, [setting.toId]: setting.defaultTo }
    case 'boolean':
    case 'number':
    case 'select':
      return { [setting.id]: setting.defaultValue }
    default:
      // A stored printer may have settings that are not known here.
      return {}
  }
}

export const defaultSettingValues = ({ settings = [] }: HasSettings): SettingValues =>
  Object.assign({}, ...settings.map(defaultsOf))
