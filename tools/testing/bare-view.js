// What the layer is measured against: one web view in one window, sandboxed and with a kept profile as ours are.
import Gio from 'gi://Gio'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import System from 'system'

const [folder, certificate, host, address] = System.programArgs
Gtk.init(null)
const storage = new WebKit2.WebsiteDataManager({ base_data_directory: folder, base_cache_directory: folder })
const context = WebKit2.WebContext.new_with_website_data_manager(storage)
context.set_sandbox_enabled(true)
context.allow_tls_certificate_for_host(Gio.TlsCertificate.new_from_pem(certificate, -1), host)
const view = new WebKit2.WebView({ web_context: context })
// As large as an app's window.
const window = new Gtk.Window({ default_width: 1280, default_height: 860 })
window.add(view)
view.load_uri(address)
window.show_all()
Gtk.main()
