/**
 * Sorts a field's props by name into two new objects, so that the names listed here, and those a
 * caller adds, stay off the DOM element.
 */
const ADD_ON_PROPS = [
  'surfaceName',
  'getApplicationScope',
  'sourceFeature',
  'surfaceContextItems',
  'enableBoundAgents',
  'enableContextMenu',
  'enableCleanup',
  'cleanupAgentId',
  'cleanupContextItems',
  'enableHelpWithThis',
  'helpMandateKey',
  'helpContextItems',
  'enableCustomAgent',
  'customAgentMandateKey',
  'customAgentContextItems',
  'uploadImage',
  'writeTarget',
]

/** Parts a writing field's props into those of its element and those of the add-ons. */
export function splitAddOnProps<Props extends object>(props: Props, extra: readonly string[] = []) {
  // Object.groupBy makes no key for a group without entries, and Object.fromEntries would throw on
  // undefined.
  const { dom = [], addOnProps = [] } = Object.groupBy(Object.entries(props), ([name]) =>
    ADD_ON_PROPS.includes(name) || extra.includes(name) ? 'addOnProps' : 'dom',
  )
  return {
    dom: Object.fromEntries(dom) as Partial<Props>,
    addOnProps: Object.fromEntries(addOnProps) as Partial<Props>,
  }
}
