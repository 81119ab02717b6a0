declare const styles: Readonly<Record<'scroller' | 'talk' | 'answer' | 'answerTools' | 'cast', string>>
export default styles
