export {
  SidebarMenuButton,
  type SidebarMenuButtonProps,
  SidebarMenuSkeleton,
  SidebarMenuSubButton,
  sidebarMenuButtonVariants,
} from './menu-button'
export {
  SidebarContent,
  SidebarFooter,
  SidebarGroup,
  SidebarGroupAction,
  SidebarGroupContent,
  SidebarGroupLabel,
  SidebarHeader,
  SidebarInput,
  SidebarInset,
  SidebarMenu,
  SidebarMenuAction,
  SidebarMenuBadge,
  SidebarMenuItem,
  SidebarMenuSub,
  SidebarMenuSubItem,
  SidebarSeparator,
} from './parts'
export { SidebarProvider, type SidebarProviderProps, type SidebarState, useSidebar } from './provider'
export { SidebarRail } from './rail'
export { Sidebar, type SidebarProps } from './sidebar'
export { SidebarTrigger } from './trigger'
