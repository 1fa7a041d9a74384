import * as surfaces from '@quendal/design-system'
import * as controls from '@quendal/design-system/controls'

/** The one module behind every `@/components/ui/` path. */
export const UI_NAMESPACE = {
  ...surfaces,
  Button: controls.Button,
  Textarea: controls.Textarea,
  Switch: controls.Switch,
  SelectTrigger: controls.SelectTrigger,
  TabsList: controls.TabsList,
  TabsTrigger: controls.TabsTrigger,
  SelectTriggerLegacy: surfaces.SelectTrigger,
  TabsListLegacy: surfaces.TabsList,
  TabsTriggerLegacy: surfaces.TabsTrigger,
  TabsTriggerCoreLegacy: surfaces.TabsTriggerCore,
}
