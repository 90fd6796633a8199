import { nav } from '@/app/core/navigation/navigator';
import { Failure } from '@/app/core/utils/failure';
import { asMap, type Json } from '@/app/core/utils/json_value';
import { intRule } from '@/app/core/utils/readers';
import {
  type HealthRelationModel,
  isCalled,
  ownRelation,
} from '@/app/data/models/health/health_relation_model';
import { getHealthArchiveIndexInfo, getHealthRelations } from '@/app/data/providers/health';
import { HealthHomeController } from '@/app/modules/health/home/controllers/health_home_controller';

const id = intRule({ pick: 'nonZero' });
const relationIn = id('relationId', 'relativeId', 'selectedId');
const fileIn = id('fileId');

/** Whom of the family an answer names: by the relation, by the archive, or as the resident calls them. */
export async function findMember(answer: Json): Promise<HealthRelationModel | undefined> {
  const named = { ...asMap(answer.relation), ...answer };
  const relationId = relationIn(named);
  const fileId = fileIn(named);
  const name = typeof answer.relation === 'string' ? answer.relation : '';
  if (!relationId && !fileId && !name) return undefined;
  const [own, relatives] = await Promise.all([getHealthArchiveIndexInfo(0), getHealthRelations()]);
  const found = [ownRelation(own), ...relatives].find((one) => {
    if (relationId) return one.relationId === relationId;
    return fileId ? one.fileId === fileId : isCalled(one, name);
  });
  if (!found) throw new Failure(name ? `家人里没有“${name}”` : '这位家人已不在您的家庭中');
  return found;
}

/** Under every name that pages about health have for them. */
export const namesOf = ({ relationId, fileId }: HealthRelationModel): Json => ({
  relationId,
  relativeId: relationId,
  selectedId: relationId,
  fileId,
});

export async function showAtHome(member: HealthRelationModel) {
  const home = nav.page?.put(HealthHomeController);
  await home?.relatives.refresh();
  await home?.onMemberChanged(member);
}
