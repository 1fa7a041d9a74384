// What the menus of tables, records, views and grids write, and the actions that others can run by name.
import { type Action, type ActionRegistry, type ActionResult, createActionRegistry } from '@quendal/kit/actions'
import { fieldOf } from '@quendal/kit/unknown-value'

export { MENU_ITEM_DOORS } from './doors'

/** Carries out what a menu item asks for. The page hands it in with the context of the call. */
type PerformMenuItem = (request: unknown) => unknown

interface RecordsMenuAction {
  readonly id: string
  invoke(input: unknown, perform: PerformMenuItem | undefined): ActionResult | Promise<ActionResult>
}

/** None is known yet. */
const RECORDS_MENU_ACTIONS: ReadonlyMap<string, RecordsMenuAction> = new Map()

const registryActionOf = (action: RecordsMenuAction): Action => ({
  id: action.id,
  label: action.id,
  category: 'app',
  eligible: () => ({ status: 'available' }),
  run: () => undefined,
  invoke: (input, { context }) => action.invoke(input, fieldOf(context, 'perform') as PerformMenuItem | undefined),
})

let registry: ActionRegistry | undefined

/** The registry with the menus' actions. It is made at its first use. */
export function initRecordsMenuActions(): ActionRegistry {
  if (registry) return registry
  registry = createActionRegistry({
    ports: {
      diagnostics: {
        capture: (error, { area, detail }) => console.error('[records-ui menu action]', area, detail, error),
      },
    },
  })
  registry.register({
    id: 'records-ui-menus',
    tier: 'T0',
    declaredIds: () => RECORDS_MENU_ACTIONS.keys(),
    actions: () => [...RECORDS_MENU_ACTIONS.values()].map(registryActionOf),
  })
  return registry
}
