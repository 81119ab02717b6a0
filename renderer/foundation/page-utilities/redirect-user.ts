/** Query parameter of links into the web console: the id of the member who opened the link. */
export const CURRENT_REDIRECT_USER_QUERY = 'currentRedirectUser'
