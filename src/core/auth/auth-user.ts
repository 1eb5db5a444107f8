import { isOwn, knowsNoSession, type ApiResponse } from '../http/api-response';
import { isRecord } from '../is-record';

/** A user as the server sends it. */
export type UserRecord = Partial<AuthUser> & { nome?: string };

/** A user. Created without a record, it means that nobody is signed in. */
export class AuthUser {
  /** Login id; below 0 nobody is signed in. */
  userId: number;
  /** Employee number. */
  userCode: string;
  userSession: string;
  loginName: string;
  photoUrl: string;
  inst_sigla: string;
  /** Second line of the user menu. */
  info: string;
  /** As super user: the real user's login id; else 0. */
  superId: number;
  /** "1" when the user menu offers the change of password. */
  changePass: string | number;
  hasSuperAccess: boolean;
  hasAssessoriaAccess: boolean;
  /** "0" when none is chosen. */
  lang: string;
  /** While acting by `assessoria`: the real user's login id; else `userId` or 0. */
  assessorId: number;
  /** "1" or 1 when the password has expired. Check it with `hasExpiredPassword`. */
  expirada: string | number;
  /** The session token of the "node" back end. */
  declare jwt?: string;
  /** How many approvals wait for this user. */
  declare actPend?: number;

  constructor(record: UserRecord = {}) {
    this.userId = record.userId || -1;
    this.userCode = record.userCode || '-1';
    this.userSession = record.userSession || '';
    this.loginName = record.loginName || record.nome || '';
    this.photoUrl = record.photoUrl || '';
    this.inst_sigla = record.inst_sigla || '';
    this.info = record.info || '';
    this.superId = record.superId || 0;
    this.changePass = record.changePass || '';
    this.hasSuperAccess = record.hasSuperAccess || false;
    this.hasAssessoriaAccess = record.hasAssessoriaAccess || false;
    this.lang = record.lang || '';
    this.assessorId = record.assessorId || 0;
    this.expirada = record.expirada || '';
  }
}

export type AuthUserList = AuthUser[];

/** The rights that are reset when the user changes. The portal then looks them up again. */
export const NO_RIGHTS: UserRecord = { hasSuperAccess: false, hasAssessoriaAccess: false };

export const hasExpiredPassword = ({ expirada }: UserRecord) => String(expirada) === '1';

export const withPhotoAddress = (record: UserRecord, server: string): UserRecord => ({
  ...record,
  photoUrl: record.photoUrl ? server + record.photoUrl : '',
});

/** The login id of the real user, even while they act for somebody else. */
export function realId({ userId, superId, assessorId }: UserRecord): number {
  return Number(superId) || Number(assessorId) || Number(userId);
}

/**
 * Reads from the reply to a session check who is signed in. `null` means nobody. `undefined` means
 * that the HR server itself hasn't said it: there was no reply, one from a gateway, or a warning
 * about something else.
 */
export function signedInBy(reply: ApiResponse): UserRecord | null | undefined {
  const [record] = reply.message;
  if (isRecord(record) && 'userId' in record) return userIn(reply) ?? null;
  return isOwn(reply) && (reply.status < 0 || knowsNoSession(reply)) ? null : undefined;
}

/**
 * The user in the reply, if there is one. Throws if a success or a warning contains a text instead.
 */
export function userIn({ status, message: [record] }: ApiResponse): UserRecord | undefined {
  if (status < 0) return undefined;
  if (!isRecord(record)) throw new Error('The reply holds no user');
  return Number(record['userId']) >= 0 ? record : undefined;
}

/** The user in the reply, if their password has expired. They may not have got a session. */
export function expiredIn({ status, message: [record] }: ApiResponse): UserRecord | undefined {
  return status >= 0 && isRecord(record) && hasExpiredPassword(record) ? record : undefined;
}
