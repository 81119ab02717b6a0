/** The answer to "/help". */
export const HELP_MESSAGE = `## Kelvo Assistant Help

I can help you with the following:

### Available Commands
- **/help** - Show this help message

### Mention Syntax
- **@[user]** - Mention a user
- **#[channel]** - Mention a channel/track
- **$[build]** - Mention a build
- **\\*[platform]** - Mention a platform
- **![crash]** - Mention a crash event

### What I Can Do
- **Channel Analytics** - Get channel activity metrics, find low-activity channels
- **Build Analysis** - Analyze build sizes over time, identify growth trends
- **Outdated Channels** - Find channels that haven't been updated recently
- **Channel Popularity** - Get popularity metrics for unsubscribed channels
- **Disk Usage** - Check available storage space across all drives
- **User Information** - Get current user details
- **Documentation Search** - Search through Kelvo documentation

### Example Questions
- "Show me channel activity for last week"
- "What channels haven't been updated in 30 days?"
- "Analyze build size growth for the last 3 months"
- "Check disk usage on all drives"
- "Show me popular unsubscribed channels"

Feel free to ask me anything about Kelvo Hub!`
