import GLib from 'gi://GLib?version=2.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

/**
 * The network process keeps in its memory what frames of other sites store, and what pages make for downloads, without any
 * limit. One that has 2 GB, or two thirds of a small computer's memory, is ended. To be called before the first context is made.
 */
export function limitNetworkMemory(): void {
  const settings = new WebKit2.MemoryPressureSettings()
  settings.set_kill_threshold(2 / 3)
  // In seconds. In the engine's 30, a page could add as much again.
  settings.set_poll_interval(5)
  WebKit2.WebsiteDataManager.set_memory_pressure_settings(settings)
}

/** A context whose storage lies in the folder, or in memory. */
export function contextIn(folder: string | null): WebKit2.WebContext {
  if (folder === null) return WebKit2.WebContext.new_ephemeral()
  if (GLib.mkdir_with_parents(folder, 0o700) !== 0) throw new Error(`the folder ${folder} cannot be made`)
  const storage = new WebKit2.WebsiteDataManager({
    base_data_directory: folder,
    base_cache_directory: `${folder}/cache`,
  })
  const context = WebKit2.WebContext.new_with_website_data_manager(storage)
  context
    .get_cookie_manager()
    .set_persistent_storage(`${folder}/cookies.sqlite`, WebKit2.CookiePersistentStorage.SQLITE)
  return context
}
