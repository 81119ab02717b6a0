/** Names the member for whom a link into the web console was opened. */
export const CURRENT_REDIRECT_USER_QUERY = 'currentRedirectUser'
