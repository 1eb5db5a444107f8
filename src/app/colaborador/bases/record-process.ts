/**
 * The approval process that decides which employees the colleague picker offers. Setting it may
 * select the user again. So a screen that follows the picker sets it before it starts: otherwise it
 * would load twice.
 */
export const RECORD_PROCESS = 'PAY_CADASTRO';
