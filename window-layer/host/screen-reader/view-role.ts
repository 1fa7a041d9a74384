import Atk from 'gi://Atk?version=1.0'

/**
 * Of a web view towards screen readers, which hear that it has the keyboard before they hear what in its page has. Of
 * this role alone they say nothing but the name, and a view has none. Of others they say that it is disabled.
 */
export const VIEW_ROLE = Atk.Role.ANIMATION
