/**
 * The approval process that decides which employees the colleague picker offers. Set it before the
 * screen starts: a new process selects the user again, so a screen that had already started could
 * load twice.
 */
export const RECORD_PROCESS = 'PAY_CADASTRO';
