import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { intRule } from '@/app/core/utils/readers';
import {
  type HealthRelationModel,
  isCalled,
  ownRelation,
  unclearNameError,
} from '@/app/data/models/health/health_relation_model';
import { getHealthArchiveIndexInfo, getHealthRelations } from '@/app/data/providers/health';
import { HealthHomeController } from '@/app/modules/health/home/controllers/health_home_controller';

/** The health pages use different names for the same id. */
const relationKeys = ['relationId', 'relativeId', 'selectedId'];
const id = intRule({ pick: 'nonZero' });

/**
 * Finds the family member whom an answer names by relation id, archive id or what the resident calls them. Resolves to
 * undefined if it names nobody, and rejects if nobody matches.
 */
export async function findMember(answer: Json) {
  const named = { ...asMap(answer.relation), ...answer };
  const relationId = id(...relationKeys)(named);
  const fileId = id('fileId')(named);
  const name = typeof answer.relation === 'string' ? answer.relation : '';
  if (!relationId && !fileId && !name) return undefined;
  const [own, relatives] = await Promise.all([getHealthArchiveIndexInfo(0), getHealthRelations()]);
  const relations = [ownRelation({ fileId: own.fileId }), ...relatives];
  const member = relations.find((one) => {
    if (relationId) return one.relationId === relationId;
    return fileId ? one.fileId === fileId : isCalled(one, name);
  });
  if (!member) throw name ? unclearNameError(name, relations) : new Failure('没有找到这位家庭成员');
  const ids = Object.fromEntries(relationKeys.map((key) => [key, member.relationId]));
  return { member, relations, ids: { ...ids, fileId: member.fileId } };
}

export async function showAtHome(member: HealthRelationModel) {
  const home = nav.page?.put(HealthHomeController);
  await home?.relatives.refresh();
  await home?.onMemberChanged(member);
}
