/*
 * Brings a variable's declaration, which may use alternate names for the same things, into one
 * tagged shape. The declaration is copied first, so the caller's object stays as it was. Members
 * under the alternate names then fill gaps in the definition, and after that the component and the
 * binding are normalized and tagged. The component has to wait for the filling, because
 * `componentType` may supply its type, which decides where its settings go.
 */
import { ownValue } from '@quendal/kit/own-value'
import { isRecord } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

type Members = Record<string, unknown>

const CHOICES = ['radio', 'pill-toggle', 'selection-list', 'buttons', 'checkbox', 'select']
const SWITCHES = ['toggle', 'light-switch']
const NUMBERS = ['number', 'slider', 'percent', 'currency']
const MEDIA = ['image', 'audio', 'video', 'youtube', 'document']
const LISTS = ['textarea', 'text', 'markdown', 'email', 'url', 'phone', ...MEDIA, 'record']

/**
 * The settings of a component, the types that they belong to, and whether a setting is kept aside when its type has no
 * use for it.
 */
const SETTINGS: readonly (readonly [name: string, types: readonly string[], isStashed: boolean])[] = [
  ...['options', 'allowOther', 'optionLabels'].map((name) => [name, CHOICES, true] as const),
  ['assignment', CHOICES, false],
  ['toggleValues', SWITCHES, true],
  ...['min', 'max', 'step', 'unit'].map((name) => [name, NUMBERS, true] as const),
  ['accept', MEDIA, true],
  ['resource_context', MEDIA, false],
  ['imageRole', MEDIA, false],
  ['multiple', LISTS, true],
  ['tokens', ['record'], true],
  ['picksTypeInto', ['record'], true],
  ...['fields', 'minRows', 'maxRows'].map((name) => [name, ['rows'], true] as const),
]

const BINDING_KINDS: Readonly<Record<string, string>> = {
  merge_field: 'variable_record_binding',
  action: 'variable_action_binding',
}

/** An agent's declaration of a variable in its current form, whatever earlier form it is written in. */
export function normalizeVariableDefinition(declaration: Readonly<Members>): Members {
  // The JSON round trip gives a deep copy and drops undefined members, so a name that is undefined
  // here was not given, while null counts as given.
  const {
    [KIND_KEY]: _kind,
    default_value: defaultValue,
    componentType,
    title,
    description,
    ...definition
  }: Members = JSON.parse(JSON.stringify(declaration))

  if (defaultValue !== undefined) definition.defaultValue ??= defaultValue
  if (componentType !== undefined) {
    const component = definition.customComponent
    if (!isRecord(component)) definition.customComponent = { type: componentType }
    else if (!isPresent(component.type)) component.type = componentType
  }
  if (title !== undefined && isEmpty(definition.label)) definition.label = title
  if (description !== undefined) {
    // A description that differs from an existing help text becomes the purpose, unless there is
    // one already.
    if (isEmpty(definition.helpText)) definition.helpText = description
    else if (isPresent(description) && description !== definition.helpText) definition.purpose ??= description
  }
  if (isRecord(definition.customComponent)) definition.customComponent = normalizeComponent(definition.customComponent)
  if (isRecord(definition.binding)) {
    // A kind that is missing or not in the table makes it a context binding.
    const kind = typeof definition.binding.kind === 'string' ? ownValue(BINDING_KINDS, definition.binding.kind) : null
    definition.binding = tagged(kind ?? 'variable_context_binding', definition.binding)
  }
  return tagged('variable_definition', definition)
}

function normalizeComponent({ structured_list: structured, picklist, ...component }: Members): Members {
  const list = [structured, picklist].find(isRecord)
  if (list && !isRecord(component.pick_list)) component.pick_list = list
  // Renamed ahead of the loop, since `options` and the like are kept only for the types in
  // CHOICES, which has `select` but not `pick_list`.
  if (component.type === 'pick_list') component.type = 'select'

  const stash: Members = isRecord(component.stash) ? { ...component.stash } : {}
  // With type `text`, a `min` of 0 moves to the stash, since 0 isn't empty, while `options` of []
  // is dropped. An unfitting `assignment` stays on the component unless it is empty.
  for (const [name, types, isStashed] of SETTINGS) {
    const setting = component[name]
    if (setting == null || types.some((type) => type === component.type)) continue
    delete component[name]
    if (isEmpty(setting)) continue
    if (isStashed) stash[name] = setting
    else component[name] = setting
  }
  if (Object.keys(stash).length > 0) {
    delete stash[KIND_KEY]
    component.stash = stash
  }
  return tagged('variable_component', component)
}

/**
 * The old kind is taken out first, or the spread would put it back over the new one.
 */
function tagged(kind: string, { [KIND_KEY]: _, ...members }: Members): Members {
  return { [KIND_KEY]: kind, ...members }
}

function isEmpty(value: unknown): boolean {
  if (value == null || value === '') return true
  return typeof value === 'object' && Object.keys(value).length === 0
}

const isPresent = (value: unknown) => !isEmpty(value) && value !== false && value !== 0
