/** The message by which a page's process tells whether what it selects now may be pasted with the middle button. */
#define MAY_BE_PASTED "may-be-pasted"
/** The one that follows once the engine has offered it. */
#define IS_OFFERED "is-offered"
