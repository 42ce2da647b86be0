export interface EducationMaterial {
  /** Of this sharing; it names the PDF. */
  id: number | string;
  materialId: number | string;
  materialName: string;
  description?: string | null;
  fromName?: string | null;
  createdOn?: number | string | null;
  updatedOn?: number | string | null;
  tenantId: number | string;
}
