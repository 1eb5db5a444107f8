import type { ApiResponse } from '@core/http/api-response';
import { asRows, firstIn } from '@core/http/read-reply';
import { employeeKey, sameEmployee } from '@framework/values/employee-number';
import { asText } from '@framework/values/texts';

/** The server sends an employee's number as a number or as a text. */
export interface TeamTreeNode {
  nre?: string | number;
  name?: string;
  photoUrl?: string;
  children?: TeamTreeNode[];
}

export interface TeamMember {
  nre: string;
  name: string;
  photoUrl: string;
}

export const rootIn = (reply: ApiResponse) => firstIn<TeamTreeNode>(reply, { known: ['nre'] });

/**
 * The leader and their direct reports, without duplicates. The leader is the root if that is the
 * employee who was `askedFor`, and otherwise the root's first child.
 */
export function teamIn(root: TeamTreeNode | undefined, askedFor: unknown): TeamMember[] {
  if (!root || !asText(root.nre)) return [];
  const leader = sameEmployee(root.nre, askedFor) ? root : childrenOf(root).at(0);
  if (!leader) return [];

  const members = new Map<string, TeamMember>();
  for (const node of [leader, ...childrenOf(leader)]) {
    const nre = asText(node.nre);
    if (!nre || members.has(employeeKey(nre))) continue;
    members.set(employeeKey(nre), {
      nre,
      name: asText(node.name),
      photoUrl: asText(node.photoUrl),
    });
  }
  return [...members.values()];
}

const childrenOf = (node: TeamTreeNode) => (asRows(node.children) ?? []) as TeamTreeNode[];
